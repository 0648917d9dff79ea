// Recordings of real boats, beside what another decoder has made of them.

#include <gmock/gmock.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "bench/candump.h"
#include "n2k/unit/unit_on_bus.h"
#include "nav/gps/gps.h"
#include "nav/present.h"

namespace {

using testing::IsSupersetOf;
using tJson = nlohmann::json;

constexpr double kFeet = 1 / 0.3048, kKnots = 3600 / 1852.0, kPsi = 1 / 6894.757,
                 kGallons = 1 / 3.785411784;

struct tField {
  int pgn;
  const char* name;
  tDataIdent item;
  double factor = 1;
};
// clang-format off
const tField kFields[] = {
    {127488, "speed", {kEngineRpmData}},
    {127488, "boostPressure", {kPressureData, kBoostPressure}, kPsi},
    {127489, "oilPressure", {kPressureData, kOilPressure}, kPsi},
    {127489, "oilTemperature", {kTemperatureData, kOilTemperature}},
    {127489, "temperature", {kTemperatureData, kEngineTemperature}},
    {127489, "alternatorPotential", {kAlternatorData}, 100},
    {127489, "fuelRate", {kFuelRateData}, kGallons},
    {127489, "totalEngineHours", {kEngineHoursData}, 1 / 3600.0},
    {127489, "coolantPressure", {kPressureData, kCoolantPressure}, kPsi},
    {127489, "fuelPressure", {kPressureData, kFuelPressure}, kPsi},
    {127489, "engineLoad", {kEngineLoadData}},
    {127489, "engineTorque", {kEngineTorqueData}},
    {127505, "level", {kLevelData}},
    {127505, "capacity", {kCapacityData}, kGallons},
    {127508, "voltage", {kBatteryVoltageData}, 100},
    {127508, "current", {kBatteryCurrentData}},
    {127508, "temperature", {kTemperatureData, kBatteryTemperature}},
    {127250, "heading", {kHeadingData}},
    {127257, "yaw", {kYawData}},
    {127257, "pitch", {kPitchData}},
    {127257, "roll", {kRollData}},
    {128259, "speedWaterReferenced", {kSpeedData, kThroughWater}, kKnots},
    {128259, "speedGroundReferenced", {kSpeedData, kOverGround}, kKnots},
    {128267, "depth", {kDepthData}, kFeet},
    {130306, "windSpeed", {kSpeedData, kWindSpeed}, kKnots},
    {130306, "windAngle", {kWindDirectionData}},
    {130306, "reference", {kAngleReferenceData}},
    {130310, "waterTemperature", {kTemperatureData}},
    {130311, "temperature", {kTemperatureData}},
    {130312, "actualTemperature", {kTemperatureData}},
    {130314, "pressure", {kPressureData}, kPsi},
    {126992, "time", {kUtcTimeData}},
};
// clang-format on

double NumberOf(const tJson& value) {
  if (value.is_number()) return value;
  const std::string text = value;
  int hours = 0, minutes = 0;
  double seconds = 0;
  if (std::sscanf(text.c_str(), "%d:%d:%lf", &hours, &minutes, &seconds) == 3) {
    return hours * 3600.0 + minutes * 60 + seconds;
  }
  if (text == "True (water referenced)") return 4;
  return text == "Apparent" ? 2 : text == "Magnetic" || text == "Dual Engine Starboard";
}

class Recordings : public tUnitOnBus {
 protected:
  void SetUp() override {
    if (!std::ifstream(SHARED_DATA "/bus/gps-depth.log")) GTEST_SKIP() << "no recordings";
  }

  /** Message by message, each compared as soon as it has come. */
  void Play(const std::string& name, std::initializer_list<std::uint8_t> senders) {
    for (const std::uint8_t address : senders)
      boat.Add({address, {.function = address == 2 ? 145 : 130}});
    bench::Wait(100);
    std::ifstream log(SHARED_DATA "/bus/" + name + ".log");
    std::ifstream values(SHARED_DATA "/bus/" + name + ".values.jsonl");
    int line = 0;
    for (std::string text; std::getline(values, text) && !HasFailure();) {
      const tJson said = tJson::parse(text);
      SCOPED_TRACE(text);
      for (std::string frame; line < said["line"] && std::getline(log, frame); ++line) {
        bus.Send(FromCandump(frame).value().frame);
      }
      bench::Wait(10);
      CompareReadings(said["pgn"], said["fields"], Device(said["source"]));
      bench::Run([&] { CompareFix(said["pgn"], said["fields"]); });
    }
    EXPECT_GT(line, 0);
  }

  static void CompareReadings(int pgn, const tJson& fields, const tN2kDevice& device) {
    // The same instrument tells the apparent wind, too, and that one counts.
    if (pgn == kWindPgn && fields.value("reference", "") != "Apparent") return;
    for (tField field : kFields) {
      if (field.pgn != pgn) continue;
      field.item.datainstance =
          static_cast<std::uint8_t>(NumberOf(fields.value("instance", tJson(0))));
      const tDataValue value = Ask([&] { return GetDataValue({device.ident, field.item}); });
      ASSERT_EQ(value.IsValid(), fields.contains(field.name)) << field.name;
      if (!value.IsValid()) continue;
      double expected = NumberOf(fields[field.name]);
      if (field.item.datatype == kDepthData) expected += fields.value("offset", 0.0);
      if (field.item.datatype == kTemperatureData) expected -= 273.15;
      EXPECT_NEAR(value.value, expected * field.factor, 1e-4) << field.name;
    }
  }

  static void CompareFix(int pgn, const tJson& fields) {
    const tGpsFix fix = PresentNow().nav.fix;
    const tSatelliteStatus sky = PresentNow().satellites;
    const auto expect = [&](const char* name, double ours, double within) {
      if (!fields.contains(name)) return;
      EXPECT_NEAR(ours, fields[name].get<double>(), within) << name;
    };
    expect("latitude", fix.latitude * kDegreesPerRadian, 1e-9);
    expect("longitude", fix.longitude * kDegreesPerRadian, 1e-9);
    expect("altitude", fix.altitudeFt / kFeet + std::trunc(fields.value("geoidalSeparation", 0.0)),
           1e-5);
    // Slower than that the boat counts as lying still.
    expect("sog", fix.speedKnots / kKnots, fix.speedKnots == 0 ? 0.3 / kKnots : 1e-9);
    expect("pdop", sky.dilution.pdop, 1e-6);
    expect("vdop", sky.dilution.vdop, 1e-6);
    expect("tdop", sky.dilution.tdop, 1e-6);
    if (pgn == kDilutionPgn) expect("hdop", sky.dilution.hdop, 1e-6);
    if (pgn != kSatellitesPgn) return;
    ASSERT_EQ(sky.count, std::min(fields.value("satsInView", 0), kMostSatellites));
    for (std::size_t i = 0; i < static_cast<std::size_t>(sky.count); ++i) {
      const tJson& satellite = fields["list"][i];
      EXPECT_EQ(sky.channels[i].prn, satellite["prn"]);
      EXPECT_EQ(sky.channels[i].used, satellite.value("status", "").starts_with("Used"));
      EXPECT_EQ(sky.channels[i].signal, static_cast<int>(satellite.value("snr", 0.0)));
      EXPECT_NEAR(sky.satellites[i].azimuth, satellite.value("azimuth", 0.0), 1e-6);
      EXPECT_NEAR(sky.satellites[i].elevation, satellite.value("elevation", 0.0), 1e-6);
    }
  }

  tBusBoat boat{bus};
};

TEST_F(Recordings, GpsAndDepth) {
  Play("gps-depth", {2, 17, 176});
  EXPECT_EQ(tDateTime(GPS().Utc()).year, 2014);
  EXPECT_THAT(OnScreen({{{kBatteryVoltageData}, 176}, {{kBatteryCurrentData}, 176}}),
              IsSupersetOf({"12.6", "V", "Battery Current", "Amps"}));
}

TEST_F(Recordings, WindDepthAndSpeed) {
  Play("wind-depth-speed", {0, 2, 35});
  EXPECT_THAT(OnScreen({{{kDepthData}, 35}, {{kTemperatureData}, 35}}),
              IsSupersetOf({"9.9", "ft", "Water Temp", "65.1"}));
}

TEST_F(Recordings, TwinEngines) {
  Play("twin-engines", {56, 86});
  EXPECT_THAT(OnScreen({{{kEngineHoursData, 0, 1}, 86}, {{kAlternatorData}, 56}}),
              IsSupersetOf({"5681.55", "32.7"}));
  EXPECT_EQ(TakeAlarm(), "");
}

TEST_F(Recordings, TankAndAlarms) {
  Play("tank-and-alarms", {16, 17});
  EXPECT_EQ(Shown({kLevelData}, 17), "56 %");
  EXPECT_EQ(Shown({kPressureData, kOilPressure}, 17), "57.00 PSI");
  EXPECT_TRUE(Device(16).FindAlarm(3, 0).IsActive());
  EXPECT_THAT(TakeAlarm(), testing::HasSubstr("Engine Low Oil Pressure"));
}

}  // namespace
