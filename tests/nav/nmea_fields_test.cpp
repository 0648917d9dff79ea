#include <gtest/gtest.h>

#include "core/nmea_checksum.h"
#include "nav/nmea0183/fields.h"
#include "nav/nmea0183/sentences.h"

namespace {

TEST(NmeaChecksum, IsTheExclusiveOrInCapitals) {
  std::string sentence = "$GPGLL,4916.45,N,12311.12,W,225444,A";
  NmeaAppendChecksum(sentence);
  EXPECT_EQ(sentence, "$GPGLL,4916.45,N,12311.12,W,225444,A*31\r\n");

  const struct {
    const char* sentence;
    bool good;
  } cases[] = {{"$GPGLL,4916.45,N,12311.12,W,225444,A*31\r\n", true},
               {"$GPGLL,4916.45,N,12311.12,W,225444,A*31", true},
               {"$GPGLL,4916.45,N,12311.12,W,225444,A*32", false},
               {"$GPGLL,4916.45,N,12311.12,W,225444,A", false},
               {"GPGLL,4916.45,N,12311.12,W,225444,A*31", false},
               {"$SDMTW,C*2a", false},
               {"$*", false},
               {"$", false},
               {"", false}};
  for (const auto& c : cases) EXPECT_EQ(NmeaChecksumValid(c.sentence), c.good) << c.sentence;
}

TEST(NmeaFields, ComeOneAfterTheOther) {
  tNmeaFields fields("$GPXXX,one,,three*00\r\n");
  EXPECT_EQ(fields.Left(), 3);
  EXPECT_EQ(fields.Next(), "one");
  EXPECT_EQ(fields.Next(), "");
  EXPECT_EQ(fields.Next(), "three");
  for (int i = 0; i < 3; ++i) EXPECT_EQ(fields.Next(), "");
  EXPECT_EQ(fields.Left(), 0);
}

TEST(NmeaFields, TellThePosition) {
  const struct {
    const char* fields;
    double latitude, longitude;  // degrees; 0 0: none
  } cases[] = {{"4916.45,N,12311.12,W", 49 + 16.45 / 60, -(123 + 11.12 / 60)},
               {"3351.000,S,15112.5000,E", -33.85, 151 + 12.5 / 60},
               {"542.57,N,1142.5722,E", 5 + 42.57 / 60, 11 + 42.5722 / 60},
               {"5042.57,N,42.5,E", 50 + 42.57 / 60, 42.5 / 60},
               {"9016.45,N,12311.12,W", 0, 0},
               {"4961.45,N,12311.12,W", 0, 0},
               {"4916.45,N,18000.01,W", 0, 0},
               {"4916.45,X,12311.12,W", 0, 0},
               {"49-6.45,N,12311.12,W", 0, 0},
               {"0000.000,N,00000.000,E", 0, 0},
               {"4916.45,N,,", 0, 0},
               {",,,", 0, 0},
               {"49", 0, 0}};
  for (const auto& c : cases) {
    const std::string sentence = std::string("$GPXXX,") + c.fields;
    std::optional<tLatLon> position;
    tNmeaFields(sentence).Position(position);
    ASSERT_EQ(position.has_value(), c.latitude != 0) << c.fields;
    if (!position) continue;
    EXPECT_DOUBLE_EQ(position->lat * kDegreesPerRadian, c.latitude);
    EXPECT_DOUBLE_EQ(position->lon * kDegreesPerRadian, c.longitude);
  }
}

TEST(NmeaFields, LeaveAMomentAsItWasWhenTheyAreNone) {
  tDateTime start;
  start.hour = 7;
  const struct {
    const char* fields;
    std::array<int, 6> moment;
  } cases[] = {{"225444,311299", {22, 54, 44, 31, 12, 2099}},
               {"000059.5,010100", {0, 0, 60, 1, 1, 2000}},
               {"880000,300224", {7, 0, 0, 1, 1, 2000}},
               {"12345,000000", {7, 0, 0, 1, 1, 2000}},
               {"1a3456,1503", {7, 0, 0, 1, 1, 2000}}};
  for (const auto& c : cases) {
    const std::string sentence = std::string("$GPXXX,") + c.fields;
    tDateTime t = start;
    tNmeaFields(sentence).Time(t).Date(t);
    EXPECT_EQ((std::array{t.hour, t.minute, t.second, t.day, t.month, t.year}), c.moment)
        << c.fields;
  }
}

TEST(NmeaFields, TakeNoNumberThatDoesNotFit) {
  std::int16_t prn = 5;
  float hdop = 1;
  std::optional<double> altitude = 3;
  tNmeaFields("$GPXXX,70000,nan,1e9").Number(prn).Number(hdop).Number(altitude);
  EXPECT_EQ(prn, 5);
  EXPECT_EQ(hdop, 1);
  EXPECT_EQ(altitude, 1);
}

TEST(NmeaSentences, TellAllFieldsOfAFix) {
  const auto rmc =
      ReadSentence<tRmc>("$GPRMC,225446,A,4916.45,N,12311.12,W,000.5,054.7,191108,020.3,E*63");
  EXPECT_TRUE(rmc.valid && rmc.position);
  EXPECT_EQ(rmc.speedKnots, 0.5);
  EXPECT_DOUBLE_EQ(rmc.course, 54.7 * kRadiansPerDegree);
  EXPECT_EQ(rmc.utc->ToSeconds(), 280450486);

  const auto gga =
      ReadSentence<tGga>("$GPGGA,123519,4807.038,N,01131.000,E,2,08,0.9,545.4,M,46.9,M,5,0120*4E");
  EXPECT_TRUE(gga.position);
  EXPECT_EQ(gga.quality, 2);
  EXPECT_EQ(gga.hdop, 0.9F);
  EXPECT_EQ(gga.altitude, 545.4);
  EXPECT_EQ(gga.correctionAge, 5);
  EXPECT_EQ(gga.referenceStation, 120);

  const auto gsa = ReadSentence<tGsa>("$GPGSA,A,3,04,05,,09,12,,,24,,,,,2.5,1.3,2.1*39");
  EXPECT_EQ(gsa.fixType, 3);
  EXPECT_EQ(gsa.used, (std::array<std::int16_t, 12>{4, 5, 0, 9, 12, 0, 0, 24}));
  EXPECT_EQ(gsa.vdop, 2.1F);
}

TEST(NmeaSentences, TellTheSatellitesAndNotWhatStandsBehindThem) {
  const auto gsv = ReadSentence<tGsv>("$GPGSV,3,3,09,24,05,010,,1*5C");
  EXPECT_EQ(gsv.inView, 9);
  ASSERT_EQ(gsv.satellites.size(), 1u);
  EXPECT_EQ(gsv.satellites[0].prn, 24);
  EXPECT_DOUBLE_EQ(gsv.satellites[0].azimuth, 10 * kRadiansPerDegree);
}

TEST(NmeaSentences, CorrectTheCompassByItsDeviation) {
  const struct {
    const char* sentence;
    double degrees;
  } cases[] = {{"$HCHDG,98.3,2.0,E,12.6,W*57", 100.3},
               {"$HCHDG,1.5,2.0,W,12.6,W*57", 359.5},
               {"$HCHDG,359.5,1.5,E,,*57", 1},
               {"$HCHDG,98.3,2.0,,,*57", 98.3}};
  for (const auto& c : cases) {
    EXPECT_NEAR(ReadSentence<tHdg>(c.sentence).Heading().value() * kDegreesPerRadian, c.degrees,
                1e-9);
  }
  EXPECT_FALSE(ReadSentence<tHdg>("$HCHDG,,,,,*57").Heading());
}

}  // namespace
