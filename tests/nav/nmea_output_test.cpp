#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

#include "nav/nmea0183/output.h"
#include "nav/nmea0183/receiver_commands.h"

namespace {

using testing::ElementsAre;

/** A boat on the first leg of a route, a little to the left of it. */
tNmeaOutput OnTheWay() {
  tNmeaOutput news;
  tNavData& nav = news.nav;
  nav.fix.valid = nav.fix.is3D = true;
  nav.fix.SetPosition(tLatLon::Degrees(49.5, -123.25));
  nav.fix.altitudeFt = 100;
  nav.fix.speedKnots = 12.34;
  nav.fix.course = 54.7 * kRadiansPerDegree;
  nav.legActive = true;
  nav.distance = 2;
  nav.bearing = 50 * kRadiansPerDegree;
  nav.desiredTrack = 48 * kRadiansPerDegree;
  nav.crossTrackError = -0.1;
  nav.vmg = 12.26;
  nav.destination = tLatLon::Degrees(-8.125, 170.01);
  nav.fix.utc = 280450486;
  news.utc = tDateTime(280450490);
  news.variation = -17.5 * kRadiansPerDegree;
  news.originIndex = 0;
  news.destinationIndex = 1;
  news.destinationName = "Home";
  news.satellites.dilution = {2.5F, 2.25F, 1.5F, 1.75F, 1};
  return news;
}

std::vector<std::string> Build(const tNmeaOutput& news, std::uint32_t selection) {
  return BuildSentences(selection, news);
}

TEST(NmeaOutput, TellsTheWayToTheDestination) {
  tNmeaOutput news = OnTheWay();
  const std::string apb = "$GPAPB,A,A,0.10,R,N,V,V,48.0,T,2,50.0,T,93.0,T,A";
  const std::string rmb = "$GPRMB,A,0.10,R,1,2,0807.5000,S,17000.6000,E,2.00,50.0,12.3,V";
  const std::string bwc = "$GPBWC,225446,0807.5000,S,17000.6000,E,50.0,T,,M,2.00,N,2,A";
  EXPECT_THAT(Build(news, kSendApb | kSendRmb), ElementsAre(apb, rmb, bwc));

  news.nav.legActive = false;
  EXPECT_THAT(Build(news, kSendApb | kSendRmb),
              ElementsAre("$GPAPB,,,,,,,,,,,,,,", "$GPRMB,,,,,,,,,,,,,"));
}

TEST(NmeaOutput, SteersBackToTheLeg) {
  const struct {
    double error, alongTrack;
    const char* side;
    const char* heading;
  } cases[] = {{0.1, 2, ",0.10,L,", ",3.0,T,"},     {-0.1, 2, ",0.10,R,", ",93.0,T,"},
               {0.01, 2, ",0.01,L,", ",43.5,T,A"},  {0, 2, ",0.00,L,", ",48.0,T,A"},
               {0.3, 0.2, ",0.30,L,", ",50.0,T,A"}, {20, 90, ",9.99,L,", ",3.0,T,"},
               {1.2, -1, ",1.20,L,", ",50.0,T,A"},  {-0.05, 0, ",0.05,R,", ",70.5,T,"}};
  for (const auto& c : cases) {
    tNmeaOutput news = OnTheWay();
    news.nav.crossTrackError = c.error;
    news.nav.alongTrack = c.alongTrack;
    const auto apb = Build(news, kSendApb)[0];
    EXPECT_NE(apb.find(c.side), apb.npos) << apb;
    EXPECT_NE(apb.find(c.heading, 30), apb.npos) << apb;
  }
}

TEST(NmeaOutput, NamesWhatIsNoPointOfARoute) {
  tNmeaOutput news = OnTheWay();
  news.originIndex = news.destinationIndex = -1;
  news.destinationName = "Hafen, Süd*1 with a long name";
  news.nav.fix.simulated = true;
  news.arrived = true;
  EXPECT_THAT(
      Build(news, kSendApb | kSendRmb),
      ElementsAre("$GPAPB,V,V,0.10,R,N,A,V,48.0,T,Hafen  Sud 1 wit,50.0,T,93.0,T,S",
                  "$GPRMB,V,0.10,R,,,0807.5000,S,17000.6000,E,2.00,50.0,12.3,A,S",
                  "$GPBWC,225446,0807.5000,S,17000.6000,E,50.0,T,,M,2.00,N,Hafen  Sud 1 wit,S"));
}

TEST(NmeaOutput, WritesNamesInPlainLatinLetters) {
  tNmeaOutput news = OnTheWay();
  news.destinationIndex = -1;
  const std::pair<const char*, const char*> cases[] = {
      {"Дом У Моря", "Dom U Morya"}, {"Žižkov", "Zizkov"}, {"ЩУКА, объезд", "ShchUKA  obez"}};
  for (const auto& [name, sent] : cases) {
    news.destinationName = name;
    const auto apb = Build(news, kSendApb)[0];
    EXPECT_NE(apb.find("," + std::string(sent)), apb.npos) << apb;
  }
}

TEST(NmeaOutput, TellsTheFix) {
  tNmeaOutput news = OnTheWay();
  news.satellites.channels[1] = {true, true, false, 17, 40};
  news.satellites.channels[4] = {true, true, false, 5, 40};
  const std::uint32_t all = kSendGll | kSendRmc | kSendGga | kSendGsa;
  const std::string position = "4930.0000,N,12315.0000,W";
  EXPECT_THAT(Build(news, all),
              ElementsAre("$GPGLL," + position + ",225446,A",
                          "$GPRMC,225446,A," + position + ",12.3,54.7,191108,17.5,W",
                          "$GPGGA,225446," + position + ",1,2,1.50,30,M,,,,",
                          "$GPGSA,A,3,,17,,,5,,,,,,,,2.25,1.50,1.75"));
  news.nav.fix.simulated = true;
  EXPECT_THAT(Build(news, all),
              ElementsAre("$GPGLL," + position + ",225446,V",
                          "$GPRMC,225446,V," + position + ",12.3,54.7,191108,17.5,W,S",
                          "$GPGGA,225446," + position + ",8,2,1.50,30,M,,,,",
                          "$GPGSA,A,1,,17,,,5,,,,,,,,2.25,1.50,1.75"))
      << "older autopilots look at the status alone";
  news.nav.fix.simulated = false;
  news.nav.fix.differential = true;
  news.correctionAge = 4;
  news.referenceStation = 120;
  EXPECT_THAT(Build(news, kSendGga),
              ElementsAre("$GPGGA,225446," + position + ",2,2,1.50,30,M,,,4,120"));
  news.nav.fix.valid = news.nav.fix.differential = false;
  EXPECT_THAT(Build(news, all),
              ElementsAre("$GPGLL," + position + ",225450,V",
                          "$GPRMC,225450,V," + position + ",12.3,54.7,191108,17.5,W",
                          "$GPGGA,225450," + position + ",0,2,1.50,30,M,,,,",
                          "$GPGSA,A,1,,17,,,5,,,,,,,,2.25,1.50,1.75"));
}

TEST(NmeaOutput, ListsTheSatellitesInFours) {
  tNmeaOutput news;
  tSatelliteStatus& sky = news.satellites;
  EXPECT_THAT(Build(news, kSendGsv), ElementsAre("$GPGSV,1,1,0"));
  for (std::size_t i = 0; i < sky.satellites.size(); ++i) {
    sky.satellites[i] = {static_cast<std::int16_t>(i + 1), 90 * kRadiansPerDegree,
                         45 * kRadiansPerDegree};
  }
  sky.satellites[0].elevation = 0;
  sky.satellites[1].azimuth = -10 * kRadiansPerDegree;
  sky.channels[3] = {true, false, false, 1, 38};
  sky.channels[5] = {false, false, false, 2, 20};
  sky.count = 5;
  EXPECT_THAT(
      Build(news, kSendGsv),
      ElementsAre("$GPGSV,2,1,5,1,,90,38,2,45,350,,3,45,90,,4,45,90,", "$GPGSV,2,2,5,5,45,90,"));
  sky.count = 30;
  const auto sentences = Build(news, kSendGsv);
  ASSERT_EQ(sentences.size(), 3u);
  EXPECT_EQ(sentences[2], "$GPGSV,3,3,12,9,45,90,,10,45,90,,11,45,90,,12,45,90,");
}

TEST(NmeaOutput, NamesSatellitesAsSentencesDo) {
  constexpr std::int16_t kCorrections = 133, kGalileo = 302;
  tNmeaOutput news = OnTheWay();
  tSatelliteStatus& sky = news.satellites;
  for (const std::int16_t prn : {std::int16_t{5}, kCorrections, kGalileo}) {
    const auto at = static_cast<std::size_t>(sky.count++);
    sky.satellites[at] = {prn, 90 * kRadiansPerDegree, 45 * kRadiansPerDegree};
    sky.channels[at] = {true, true, false, prn, 40};
  }
  EXPECT_THAT(Build(news, kSendGga | kSendGsa | kSendGsv),
              ElementsAre(testing::HasSubstr(",W,1,3,"), testing::HasSubstr(",3,5,46,,,"),
                          "$GPGSV,1,1,2,5,45,90,40,46,45,90,40"));
  sky = {};
  sky.used = 9;
  EXPECT_THAT(Build(news, kSendGga), ElementsAre(testing::HasSubstr(",W,1,9,")));
  sky = {};
  EXPECT_THAT(Build(news, kSendGga), ElementsAre(testing::HasSubstr(",W,1,,,30,M,")));
}

TEST(NmeaOutput, TellsNoSpeedThatNobodyKnows) {
  tNmeaOutput news = OnTheWay();
  news.nav.fix.hasMotion = false;
  EXPECT_THAT(Build(news, kSendRmc), ElementsAre(testing::HasSubstr(",W,,,191108,")));
}

TEST(NmeaOutput, TellsTheWater) {
  constexpr std::uint32_t kWater = kSendVlw | kSendVhw | kSendMtw | kSendDpt | kSendDbt;
  tNmeaOutput news;
  EXPECT_THAT(Build(news, kWater), ElementsAre("$SDVLW,0.0,N,0.0,N", "$SDVHW,,T,,M,,N,,K",
                                               "$SDMTW,,C", "$SDDPT,,", "$SDDBT,,,,,,"));
  news.waterDistance = 12.39;
  news.waterSpeed = 10;
  news.temperature = -0.57;
  news.depth = 11;
  news.keelOffset = -1;
  EXPECT_THAT(Build(news, kWater),
              ElementsAre("$SDVLW,12.3,N,12.3,N", "$SDVHW,,T,,M,10.0,N,18.5,K", "$SDMTW,-0.5,C",
                          "$SDDPT,3.3,-0.3", "$SDDBT,10.0,f,3.0,M,1.6,F"));
}

TEST(NmeaOutput, StaysReadableWhateverTheNumbersAre) {
  for (const double odd : {std::numeric_limits<double>::quiet_NaN(), 1e300, -1e300}) {
    tNmeaOutput news = OnTheWay();
    tNavData& nav = news.nav;
    for (double* v : {&nav.distance, &nav.bearing, &nav.desiredTrack, &nav.crossTrackError,
                      &nav.vmg, &nav.fix.latitude, &nav.fix.speedKnots, &nav.fix.course,
                      &nav.fix.altitudeFt, &news.variation, &news.waterDistance}) {
      *v = odd;
    }
    news.depth = news.temperature = odd;
    for (const auto& sentence : Build(news, ~0U)) {
      EXPECT_LE(sentence.size() + 5, 82u) << sentence;
      EXPECT_EQ(sentence.find("nan"), sentence.npos) << sentence;
    }
  }
}

TEST(ReceiverCommands, AreWholeNumbers) {
  EXPECT_EQ(NmeaCommand("PSRF109", {1, -1}), "$PSRF109,1,-1");
  EXPECT_EQ(BuildPsrf104Sentence(tLatLon::Degrees(37.3875111, -121.97232), -3, 0,
                                 tReceiverStart::FromHint),
            "$PSRF104,37.3875,-121.9723,-3,96000,518413,1042,12,1");
  const std::int32_t saturdayNight = 7 * 86400 + 86390;
  EXPECT_EQ(GpsWeekAndTime(saturdayNight).week, 1044);
  EXPECT_EQ(GpsWeekAndTime(saturdayNight).second, 3);
}

}  // namespace
