#include <gtest/gtest.h>

#include "nav/nmea0183/waypoint_sentences.h"

namespace {

const tDateTime kNow(280450486);  // 19 November 2008, 22:54:46

double Minutes(double radians) { return radians * kDegreesPerRadian * 60; }

TEST(NmeaWaypoints, AreMarkedWhereADistressCallComesFrom) {
  tDscCall call;
  const tWaypoint& waypoint = call.waypoint;
  EXPECT_EQ(DecodeDscCall(call, "$CDDSC,12,3664251410,12,05,00,2341215130,1230,,,S,E*6A", kNow),
            tDscResult::MoreFollows);
  EXPECT_EQ(waypoint.name, "366425141");
  EXPECT_EQ(waypoint.comment, "Sinking");
  EXPECT_EQ(waypoint.symbol, 114);
  const tLatLon position(waypoint.position);
  EXPECT_NEAR(Minutes(position.lat), -(34 * 60 + 12), 0.001);
  EXPECT_NEAR(Minutes(position.lon), 151 * 60 + 30, 0.001);
  tDateTime time = kNow;
  time.hour = 12, time.minute = 30, time.second = 0;
  EXPECT_EQ(tDateTime(waypoint.time), time);

  // Codes 0, 2 and 6: the rest of the position, 12.3 knots, five people.
  const char expansion[] = "$CDDSE,1,2,A,3664251410,00,12345678,02,0123,06,5,03,*1F";
  EXPECT_EQ(DecodeDscExpansion(call, expansion), tDscResult::Complete);
  EXPECT_EQ(waypoint.comment, "Sinking\nVessel Speed:  012 Knots\nNumber of People on vessel:  5");
  const tLatLon refined(waypoint.position);
  EXPECT_NEAR(Minutes(refined.lat), -(34 * 60 + 12.1234), 0.001);
  EXPECT_NEAR(Minutes(refined.lon), 151 * 60 + 30.5678, 0.001);

  const tWaypoint before = waypoint;
  EXPECT_EQ(DecodeDscExpansion(call, "$CDDSE,2,1,A,111,02,0123*1F"), tDscResult::Nothing);
  EXPECT_EQ(waypoint, before);
  EXPECT_EQ(DecodeDscExpansion(call, "$CDDSE,2,1,A,3664251410,00,12*1F"), tDscResult::MoreFollows);
  EXPECT_EQ(waypoint, before);
}

TEST(NmeaWaypoints, OfCallsLieOnTheirSideOfGreenwichAndTheEquator) {
  for (const int quadrant : {0, 1, 2, 3}) {
    tDscCall call;
    const std::string place = std::to_string(quadrant) + "000000000";
    DecodeDscCall(call, "$CDDSC,12,366,12,05,00," + place + ",1230,,,S,E*6A", kNow);
    DecodeDscExpansion(call, "$CDDSE,1,1,A,366,00,50008000*1F");
    const tLatLon position(call.waypoint.position);
    EXPECT_NEAR(Minutes(position.lat), quadrant & 2 ? -0.5 : 0.5, 0.001);
    EXPECT_NEAR(Minutes(position.lon), quadrant & 1 ? -0.8 : 0.8, 0.001);
  }
}

TEST(NmeaWaypoints, OfCallsTakeWhatTheCallTells) {
  const struct {
    const char* sentence;
    tDscResult result;
    int symbol;
    const char* comment;
  } cases[] = {
      {"$CDDSC,12,366,10,07,00,0341215130,8888,,,S,*6A", tDscResult::Complete, 116,
       "Undesignated distress"},
      {"$CDDSC,12,366,12,5,00,0341215130,,,,S,E*6A", tDscResult::MoreFollows, 114, ""},
      {"$CDDSC,20,3664251410,00,21,26,0341215130,,,,B,E*6A", tDscResult::MoreFollows, 116, ""},
      {"$CDDSC,20,2112222220,00,21,26,,,,,B,*3A", tDscResult::Nothing, 10000, ""},
      {"$CDDSC,12,366,12,05,00,0901215130,1230,,,S,E*6A", tDscResult::Nothing, 10000, ""},
      {"$CDDSC,12,366,12,05,00,9999999999,8888,,,S,E*6A", tDscResult::Nothing, 10000, ""},
      {"$CDDSC,12,,12,05*6A", tDscResult::Nothing, 10000, ""},
  };
  for (const auto& c : cases) {
    tDscCall call;
    EXPECT_EQ(DecodeDscCall(call, c.sentence, kNow), c.result) << c.sentence;
    EXPECT_EQ(call.waypoint.symbol, c.symbol);
    EXPECT_EQ(call.waypoint.comment, c.comment);
    EXPECT_EQ(call.waypoint.time, c.result == tDscResult::Nothing ? 0 : kNow.ToSeconds())
        << "no hour 88";
  }
}

TEST(NmeaWaypoints, AreOfTheVesselThatACoastStationSpeaksOf) {
  for (const char* about : {"0022191000", "2191234560"}) {
    tDscCall call;
    DecodeDscCall(call, "$CDDSC,16,0022191000,12,12,09,1412707121,1902,2191234560,05,S,E*2D", kNow);
    EXPECT_EQ(call.waypoint.name, "219123456");
    EXPECT_EQ(call.waypoint.comment, "Sinking");
    EXPECT_EQ(call.waypoint.symbol, 114);
    const std::string expansion = std::string("$CDDSE,1,1,A,") + about + ",06,5*1F";
    EXPECT_EQ(DecodeDscExpansion(call, expansion), tDscResult::Complete);
  }
}

TEST(NmeaWaypoints, OfCallsFromBeforeMidnightAreOfYesterday) {
  const tDateTime midnight(kNow.ToSeconds() / kSecondsPerDay * kSecondsPerDay);
  tDscCall call;
  DecodeDscCall(call, "$CDDSC,12,366,12,05,00,0341215130,2358,,,S,*6A", midnight);
  EXPECT_EQ(call.waypoint.time, midnight.ToSeconds() - 120);
}

TEST(NmeaWaypoints, ComeFromPlotters) {
  tWaypoint waypoint;
  EXPECT_TRUE(DecodeWplSentence(waypoint, "$ECWPL,4917.16,N,12310.64,W,HARBOUR*65", kNow));
  EXPECT_EQ(waypoint.name, "HARBOUR");
  EXPECT_EQ(waypoint.time, kNow.ToSeconds());
  EXPECT_NEAR(Minutes(tLatLon(waypoint.position).lat), 49 * 60 + 17.16, 0.001);
  const tWaypoint before = waypoint;
  EXPECT_FALSE(DecodeWplSentence(waypoint, "$ECWPL,0000.000,N,00000.000,E,X*65", kNow));
  EXPECT_EQ(waypoint, before);
}

}  // namespace
