#include <gtest/gtest.h>

#include <set>

#include "bench/task_bench.h"
#include "n2k/can/pgn.h"
#include "n2k/can/standard_messages.h"
#include "n2k/data/data_types.h"
#include "n2k/data/gnss_decoder.h"
#include "n2k/data/pgn_decoder.h"
#include "userdata/data_type.h"

namespace {

using tData = std::vector<std::uint8_t>;
tN2kMessage Message(tPgn pgn, const tData& data) { return tN2kMessage({pgn}, data); }

/** The recordings of real boats have the other fields. */
TEST(Decoder, ReadsFieldsInTheUnitsOwnUnits) {
  const struct {
    tPgn pgn;
    tData data;
    tDataIdent item;
    std::optional<double> value;
  } cases[] = {
      {kDepthPgn, {0, 0xD2, 4, 0, 0, 0xFF, 0x7F}, {kDepthData}, 40.4856},
      {kEngineRapidPgn, {1, 0xFF, 0xFF, 0, 0, 0xFB}, {kEngineRpmData, 0, 1}, std::nullopt},
      {kEngineRapidPgn, {1, 0xFF, 0xFF, 0, 0, 0xFB}, {kEngineTrimData, 0, 1}, -5},
      {kEngineRapidPgn, {0, 0x03, 0x20}, {kEngineRpmData}, 2048},
      {kEngineRapidPgn, {0, 0x03}, {kEngineRpmData}, std::nullopt},
      {kFluidLevelPgn, {0x21, 0xD4, 0x30}, {kLevelData, 2, 1}, 50},
      {kPressurePgn, {0, 2, 0, 0x08, 0x75, 0x0F, 0, 0xFF}, {kPressureData, 0, 2}, 14.6923},
      {kPressurePgn, {0, 2, 1, 0x08, 0x75, 0x0F, 0}, {kPressureData, kPipePressure, 2}, 14.6923},
      {kHeadingPgn, {0, 0x10, 0x27, 0, 0, 0, 0, 0xFF}, {kHeadingData}, 1},
      {kHeadingPgn, {0, 0x10, 0x27, 0, 0, 0, 0, 0xFF}, {kAngleReferenceData}, 4},
      {kRateOfTurnPgn, {0, 0x00, 0x48, 0xE8, 0x01}, {kRateOfTurnData}, 9.5493},
      {kVariationPgn, {0, 0, 0, 0, 0x18, 0xFC}, {kVariationData}, -0.1},
      {kRudderPgn, {1, 0, 0, 0, 0x18, 0xFC}, {kRudderData, 0, 1}, -0.1},
      {kEnvironmentPgn, {0, 0x44, 0x83, 0x72, 0xD4, 0x30}, {kTemperatureData, 4}, 20},
      {kEnvironmentPgn, {0, 0x44, 0x83, 0x72, 0xD4, 0x30}, {kHumidityData, 1}, 50},
      {kHumidityPgn, {0, 3, 1, 0xD4, 0x30}, {kHumidityData, 1, 3}, 50},
      {kWeatherPgn, {0, 0, 0, 0x83, 0x72, 0xF5, 3}, {kTemperatureData, kOutsideTemperature}, 20},
      {kWeatherPgn, {0, 0, 0, 0x83, 0x72, 0xF5, 3}, {kPressureData}, 14.6923},
      {kDirectionDataPgn, {0, 0, 0, 0, 0, 0, 0, 0, 100, 0}, {kSpeedData, kThroughWater}, 1.9438},
      {kTransmissionPgn, {1, 0xFE}, {kGearData, 0, 1}, 2},
      {kTrimTabsPgn, {10, 20}, {kPortTrimTabData}, 10},
  };
  for (const auto& c : cases) {
    tN2kDevice device;
    DecodeN2kPgn(Message(c.pgn, c.data), device);
    const auto value = device.values.Reading(c.item);
    EXPECT_EQ(value.has_value(), c.value.has_value()) << c.pgn;
    EXPECT_NEAR(value.value_or(0), c.value.value_or(0), 1e-4) << c.pgn;
  }
}

TEST(Decoder, GetsAllThatItReadsAndReadsAllThatIsShown) {
  constexpr std::uint32_t kNumbers = 0x20000;
  std::set<int> isRead;
  for (std::uint32_t pgn = 0; pgn < kNumbers; ++pgn) {
    EXPECT_TRUE(IsAccepted(pgn) || !IsSensorPgn(pgn)) << pgn << " is missing in pgn.cpp";
    tN2kDevice device;
    for (const auto& reading : DecodeN2kPgn(Message(tPgn{pgn}, tData(26)), device).readings) {
      isRead.insert(reading.ident.datatype);
    }
  }
  for (int type = 0; type < kDataTypes; ++type) {
    const bool isOfNetwork = DataIdent(type).DefaultDeviceClass() == tDeviceClass::N2kDevice;
    const bool isShown = *DataTypeInfo(type).name;
    EXPECT_TRUE(isRead.contains(type) || !isOfNetwork || !isShown)
        << DataTypeInfo(type).name << " is in no message of pgn_decoder.cpp";
  }
}

TEST(Decoder, KeepsToTheBetterOfTwoMessages) {
  constexpr std::uint8_t kTrue = 3, kApparent = 2;
  tN2kDevice mast;
  const auto windFrom = [&](std::uint8_t angle, std::uint8_t reference, int afterMs) {
    bench::Wait(afterMs);
    DecodeN2kPgn(Message(kWindPgn, {0, 100, 0, 0, angle, reference, 0xFF, 0xFF}), mast);
    return std::lround(mast.values.Reading({kWindDirectionData}).value_or(0) / 0.0256);
  };
  EXPECT_EQ(windFrom(20, kTrue, 0), 20) << "it may be all that there is";
  EXPECT_EQ(windFrom(30, kApparent, 100), 30);
  EXPECT_EQ(windFrom(21, kTrue, 100), 30);
  EXPECT_EQ(windFrom(22, kTrue, 10000), 22);

  tN2kDevice gateway;
  const tData gearboxOil = {0, 0, 10, 0}, engineOil = {0, 20, 0}, noOil = {0, 0xFF, 0xFF};
  const auto oil = [&](tPgn pgn, const tData& data) {
    DecodeN2kPgn(Message(pgn, data), gateway);
    return std::lround(gateway.values.Reading({kPressureData, kOilPressure}).value_or(0) / 0.0145);
  };
  EXPECT_EQ(oil(kEngineDynamicPgn, engineOil), 20);
  EXPECT_EQ(oil(kTransmissionPgn, gearboxOil), 20);
  EXPECT_EQ(oil(kEngineDynamicPgn, noOil), 20) << "another message may tell it";
  bench::Wait(4000);
  EXPECT_EQ(oil(kEngineDynamicPgn, noOil), 0);
  EXPECT_EQ(oil(kTransmissionPgn, gearboxOil), 10);
  EXPECT_EQ(oil(kEngineDynamicPgn, noOil), 10);

  tN2kDevice sounder;
  const auto depths = [&](std::uint8_t metres, std::int16_t offset) {
    tN2kMessage depth({kDepthPgn});
    depth.Byte(0).Put<std::uint32_t>(metres * 100).Put<std::int16_t>(offset);
    return DecodeN2kPgn(depth, sounder).readings.size();
  };
  constexpr std::int16_t kNoOffset = 0x7FFF;
  EXPECT_EQ(depths(5, kNoOffset), 1U) << "it may be all that there is";
  EXPECT_EQ(depths(5, -1000), 1U);
  EXPECT_EQ(depths(5, kNoOffset), 0U) << "nor do others hear of it";
  EXPECT_TRUE(DecodeN2kPgn(Message(kDepthPgn, tData(8, 0xFF)), sounder).readings.empty());
  EXPECT_NEAR(*sounder.values.Reading({kDepthData}), 13.1, 0.1);
}

TEST(Decoder, WarnsOnceForEachEngine) {
  tN2kDevice gateway;
  const auto newAlarms = [&](std::uint8_t engine, std::uint8_t status) {
    const tData data = {engine, 0, 0, 0, 0, 0, status, 0xFF};
    return DecodeN2kPgn(Message(kTransmissionPgn, data), gateway).newAlarms;
  };
  EXPECT_EQ(newAlarms(0, 2).at(0).type, 31);
  EXPECT_TRUE(newAlarms(1, 0).empty());
  EXPECT_TRUE(newAlarms(0, 2).empty());
  EXPECT_TRUE(newAlarms(1, 0xFF).empty());
  EXPECT_EQ(gateway.ident.devicetype, kEngineDevice);

  tData shutsDown(26);
  shutsDown[22] = 1 << 7;
  EXPECT_EQ(DecodeN2kPgn(Message(kEngineDynamicPgn, shutsDown), gateway).newAlarms.at(0).type, 25);
}

TEST(Decoder, TellsAgainOfWarningsThatAreNewsToWhoHasSeenThem) {
  constexpr int kNone = 0, kOilPressure = 1 << 2, kOilLevel = 1 << 3, kNotTold = -1;
  tN2kDevice engine;
  const auto newAlarms = [&](int turns, int warnings) {
    const int told = turns == kNotTold ? 0xFFFF : turns * 4;
    DecodeN2kPgn(tN2kMessage({kEngineRapidPgn}).Byte(0).Put<std::uint16_t>(told), engine);
    tData data(26);
    data[20] = static_cast<std::uint8_t>(warnings);
    const auto alarms = DecodeN2kPgn(Message(kEngineDynamicPgn, data), engine).newAlarms;
    for (tDeviceAlarm& alarm : engine.alarms) alarm.isUnseen = false;
    return alarms.size();
  };
  constexpr struct {
    int seconds, turns, warnings;
    std::size_t told;
  } kSteps[] = {{0, kNotTold, kOilPressure, 1},
                {20, kNotTold, kOilPressure, 0},
                {20, 0, kOilPressure, 0},
                {5, 800, kOilPressure, 0},
                {5, 800, kOilPressure, 1},  // it has run for ten seconds
                {20, 800, kOilPressure, 0},
                {1, 800, kNone, 0},
                {1, 800, kOilPressure | kOilLevel, 2},
                {1, 800, kNone, 0},
                {50, 800, kOilPressure | kOilLevel, 1},  // the level comes and goes
                {1, 800, kNone, 0},
                {60, 800, kOilLevel, 1},
                {5, 0, kNone, 0},
                {5, 0, kOilLevel, 0},
                {10, 800, kOilLevel, 1}};
  for (const auto& step : kSteps) {
    bench::Wait(step.seconds * 1000);
    EXPECT_EQ(newAlarms(step.turns, step.warnings), step.told) << &step - kSteps;
  }
}

TEST(Decoder, OnlyOurTrimTabsTellOfCalibration) {
  for (const auto& [status, state] : {std::pair{0xF0, tDeviceState::Uncalibrated},
                                      {0xF2, tDeviceState::Calibrating},
                                      {0xF1, tDeviceState::Ok},
                                      {0xFF, tDeviceState::Ok}}) {
    tN2kDevice device;
    device.state = tDeviceState::Calibrating;
    DecodeN2kPgn(tN2kMessage({kTrimTabsPgn}).Byte(1).Byte(2).Byte(status), device);
    EXPECT_EQ(device.state, state);
  }
}

TEST(GnssDecoder, ReadsWhatAReceiverSends) {
  tPositionReport said;
  said.fix = {.valid = true,
              .differential = true,
              .latitude = -0.5,
              .longitude = 3,
              .speedKnots = 12,
              .course = 5};
  said.satellites.dilution.pdop = 2;
  said.satellites.count = 1;
  said.satellites.satellites[0] = {7, -1, 0.5};
  said.satellites.channels[3] = {true, true, true, 7, 44};
  said.utc = tDateTime(300'000'000);

  tGnssReport read;
  DecodeGnssPgn(GnssPositionMessage(0, said), 0, read);
  EXPECT_EQ(read.utc, said.utc);
  EXPECT_DOUBLE_EQ(read.positionError, 6);
  DecodeGnssPgn(CourseAndSpeedMessage(0, said), 0, read);
  EXPECT_EQ(read.utc, tDateTime());
  EXPECT_NEAR(read.fix.course, 5, 1e-4);
  EXPECT_NEAR(read.fix.speedKnots, 12, 0.01);
  EXPECT_NEAR(read.fix.latitude, -0.5, 1e-12);
  DecodeGnssPgn(*SatellitesMessage(0, said), 0, read);
  EXPECT_EQ(read.satellites.channels[0], said.satellites.channels[3]);
  EXPECT_NEAR(read.satellites.satellites[0].azimuth, kTwoPi - 1, 1e-4);

  said.fix.valid = false;
  DecodeGnssPgn(CourseAndSpeedMessage(0, said), 0, read);
  DecodeGnssPgn(RapidPositionMessage(said), 0, read);
  EXPECT_FALSE(read.fix.valid);
  EXPECT_EQ(read.fix.speedKnots, 0);

  said.fix.valid = said.fix.simulated = true;
  DecodeGnssPgn(GnssPositionMessage(0, said), 0, read);
  EXPECT_FALSE(read.fix.valid);
  DecodeGnssPgn(RapidPositionMessage(said), 0, read);
  EXPECT_FALSE(read.fix.valid) << "this one does not say so itself";
  said.fix.simulated = false;
  DecodeGnssPgn(GnssPositionMessage(0, said), 0, read);
  EXPECT_TRUE(read.fix.valid);
}

TEST(GnssDecoder, BelievesNoPlaceThatTheReceiverHasNotFound) {
  tPositionReport said;
  said.fix = {.valid = true, .latitude = 0.7, .longitude = -1.2, .altitudeFt = 10};
  const auto isFound = [&](int method, double degrees = 40) {
    tGnssReport read;
    const tN2kMessage full = GnssPositionMessage(0, said);
    tData bytes(full.Bytes().begin(), full.Bytes().end());
    bytes[31] = static_cast<std::uint8_t>(method << 4);
    DecodeGnssPgn(Message(kGnssPositionPgn, bytes), 0, read);
    tPositionReport next = said;  // which says nothing of the method
    next.fix.SetPosition(tLatLon::Degrees(degrees, degrees));
    DecodeGnssPgn(RapidPositionMessage(next), 0, read);
    return read.fix.valid;
  };
  constexpr int kNone = 0, kFound = 1, kSimulated = 8, kNotFilledIn = 15;
  EXPECT_FALSE(isFound(kNone));
  EXPECT_TRUE(isFound(kFound));
  EXPECT_FALSE(isFound(kSimulated));
  EXPECT_TRUE(isFound(kNotFilledIn));
  EXPECT_FALSE(isFound(kFound, 0));
  EXPECT_FALSE(isFound(kFound, -1e-7)) << "all bits set";
  EXPECT_TRUE(isFound(kFound, 1e-4)) << "a boat in the Gulf of Guinea";
}

TEST(GnssDecoder, KnowsNoMotionThatNobodyTells) {
  constexpr int kTrue = 0, kMagnetic = 1;
  constexpr std::uint16_t kNotAvailable = 0xFFFF;
  tGnssReport read;
  EXPECT_FALSE(read.fix.hasMotion);
  const auto hear = [&](int reference, int course, int speed) {
    DecodeGnssPgn(tN2kMessage({kCourseAndSpeedPgn})
                      .Byte(0)
                      .Byte(reference)
                      .Put<std::uint16_t>(course)
                      .Put<std::uint16_t>(speed)
                      .Unused(2),
                  -0.25, read);
    return read.fix.course;
  };
  EXPECT_NEAR(hear(kTrue, 1000, 500), 0.1, 1e-9);
  EXPECT_NEAR(hear(kMagnetic, 1000, 500), kTwoPi - 0.15, 1e-9) << "a quarter to the west";
  EXPECT_NEAR(hear(kTrue, kNotAvailable, 0), kTwoPi - 0.15, 1e-9) << "at rest";
  EXPECT_TRUE(read.fix.hasMotion);
  hear(kTrue, kNotAvailable, kNotAvailable);
  EXPECT_FALSE(read.fix.hasMotion);
}

TEST(GnssDecoder, TakesAnAltitudeForTheThirdDimensionUntilItIsTold) {
  tPositionReport said;
  said.fix = {.valid = true, .latitude = 0.7, .longitude = -1.2, .altitudeFt = 10};
  tGnssReport read;
  const auto is3D = [&](const tN2kMessage& message) {
    DecodeGnssPgn(message, 0, read);
    return read.fix.is3D;
  };
  EXPECT_TRUE(is3D(GnssPositionMessage(0, said)));
  EXPECT_FALSE(is3D(DilutionMessage(0, said)));
  EXPECT_FALSE(is3D(GnssPositionMessage(0, said)));
}

TEST(GnssDecoder, TakesAsManySatellitesAsAreThereAndFit) {
  for (const auto& [said, bytes, taken] : {std::array{5, 50, 0}, {18, 219, 12}}) {
    tGnssReport report;
    DecodeGnssPgn(tN2kMessage({kSatellitesPgn}).Unused(2).Byte(said).Unused(bytes - 3U, 1), 0,
                  report);
    EXPECT_EQ(report.satellites.count, taken);
  }
}

}  // namespace
