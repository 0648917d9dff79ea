#include "n2k/data/catalogue.h"

#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "core/geo/angle.h"
#include "n2k/data/computed_values.h"
#include "n2k/data/data_names.h"
#include "n2k/data/ident_xml.h"
#include "n2k/data/offered.h"
#include "n2k/data/value_text.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_names.h"
#include "nav/gps/gps.h"
#include "nav/present.h"

namespace {

class Catalogue : public testing::Test {
 protected:
  Catalogue() {
    bench::Wait(5);
    *BusData() = {};
    Present() = {};
  }

  static constexpr std::uint32_t kConverter = 25;

  static tN2kDevice& Device(std::uint32_t number, int type = kUnknownDevice) {
    tN2kDevice device;
    device.ident = tDeviceIdent(tDeviceClass::N2kDevice);
    device.ident.name.serialWord = number;
    device.ident.name.deviceClass = number == kConverter ? 25 : 60;
    device.ident.name.deviceFunction = static_cast<std::uint8_t>(number);  // each of another make
    device.ident.address = static_cast<std::uint8_t>(number);
    device.ident.devicetype = type;
    tN2kDevice* known = BusData()->devices.Find(device.ident.name);
    return known ? *known : *BusData()->devices.Add(device);
  }
  static tDeviceDataIdent Report(const tDataIdent& what, double value, std::uint32_t from = 1) {
    tN2kDevice& device = Device(from);
    BusData()->devices.OnHeard(device);
    device.values.Refresh(tDataValue::Of(what, value));
    BusData()->fuel.NoteSource(what, device, BusData()->devices);
    return {device.ident, what};
  }
  std::string Shown(const tDeviceDataIdent& item, const tValueOptions& options = {}) const {
    const tFormattedValue text = FormatDataValue(item, style, options);
    return (text.value + "|" + text.unit).ToUtf8();
  }
  std::string Computed(int type) const { return Shown({{}, DataIdent(type)}, {.isDataBox = true}); }

  tValueStyle style;
};

TEST_F(Catalogue, WritesValuesInTheUsersUnits) {
  const tUnitSettings us;
  const tUnitSettings metric{.distance = tDistanceUnit::Metric,
                             .temperature = tTemperatureUnit::Kelvin,
                             .depth = tDepthUnit::Fathoms,
                             .pressure = tPressureUnit::Millibars,
                             .volume = tVolumeUnit::Liters};
  const struct {
    int type;
    double value;
    const tUnitSettings& units;
    const char* shown;
  } cases[] = {
      {kWaterDistanceData, 0.05, us, "304|ft"},
      {kWaterDistanceData, 10, metric, "18.5|km"},
      {kDepthData, 12.3456, metric, "2.1|fa"},
      {kTemperatureData, 20, metric, "293|°K"},
      {kTemperatureData, 20, us, "68.0|°F"},
      {kPressureData, 14.6923, metric, "1013.0|mb"},
      {kPressureData, 50, us, "50.00|PSI"},
      {kPositionErrorData, 100, metric, "30.5|m"},
      {kAlternatorData, 1380, us, "13.8|V"},
      {kFuelRateData, 10, metric, "37.9|L/hr"},
      {kBatteryCurrentData, -150, us, "-150|Amps"},
      {kYawData, -2.5, us, "-143°|"},
      {kRollData, -0.0004, us, "0.0°|"},
      {kRateOfTurnData, 1, us, "6|deg/s"},
      {kWaterEconomyData, 2, us, "2.30|mpg"},
      {kWaterEconomyData, 2, metric, "0.98|km/L"},
      {kGearData, 3, us, "Unknown|"},
      {kAngleReferenceData, 3, us, "Relative|"},
      {kUtcTimeData, 60784, us, "16:53:04|"},
      {kLegCourseData, kPi, us, "180°|mag"},
      {kLevelData, 56.26, us, "56|%"},
  };
  for (const auto& c : cases) {
    style.units = c.units;
    EXPECT_EQ(Shown(Report({c.type}, c.value)), c.shown) << c.type;
  }
  style.units = us;
  style.isForPilots = true;
  EXPECT_EQ(Shown(Report({kWaterDistanceData}, 0.05)), "0.06|mi");
}

TEST_F(Catalogue, TakesTheVariationOffOnlyOnce) {
  style.variation = 10 * kRadiansPerDegree;
  const auto item = Report({kHeadingData}, 5 * kRadiansPerDegree);
  EXPECT_EQ(Shown(item), "355°|mag");
  Device(1).values.Touch(item.data).isMagnetic = true;
  EXPECT_EQ(Shown(item), "5°|mag");
  style.units.heading = tHeadingReference::True;
  EXPECT_EQ(Shown(item), "15°|true");

  tDataValue twice = GetDataValue(item);
  ConvertToUserUnits(twice, style);
  ConvertToUserUnits(twice, style);
  EXPECT_NEAR(twice.value, 15, 1e-9);
}

TEST_F(Catalogue, ShowsTheWayOnlyWhileThereIsOne) {
  style.units.distance = tDistanceUnit::Nautical;
  EXPECT_EQ(Computed(kArrivalData), "--:--|");
  EXPECT_EQ(Computed(kBearingData), "---°|mag");
  EXPECT_EQ(Computed(kDestinationData), "---|");

  tPresent& now = Present();
  now.hasLeg = now.isTimeSet = now.nav.fix.valid = true;
  now.nav.crossTrackError = -0.25;
  now.arrival = {{125, {}, tDateTime(300'000'000)}, {tArrival::kLongest, {}, {}}};
  EXPECT_EQ(Computed(kOffCourseData), "0.25|nm L");
  EXPECT_EQ(Computed(kTravelTimeData), "02:05|");
  EXPECT_EQ(Computed(kArrivalData), "5:20:00 AM|");
  EXPECT_EQ(Computed(kTotalArrivalData), "99:99|");

  now.nav.fix.valid = false;
  EXPECT_EQ(Computed(kTravelTimeData), "|");
  EXPECT_FALSE(GetDataValue(tDeviceDataIdent(DataIdent(kDistanceData))).IsValid());
  EXPECT_EQ(Shown({{}, {kTravelTimeData}}, {.showInvalid = true}), "02:05|");
}

TEST_F(Catalogue, WorksOutWhatNoDeviceMeasures) {
  tPresent& now = Present();
  now.hasLeg = now.isTimeSet = now.nav.fix.valid = true;
  for (int type = 0; type < kDataTypes; ++type) {
    const tDataIdent item = DataIdent(type);
    if (type == kNoData || item.DefaultDeviceClass() != tDeviceClass::Computed) continue;
    const tDataCategory category = CategoryOf(item);
    const bool needsMore = category == tDataCategory::Fuel || category == tDataCategory::Trip;
    EXPECT_TRUE(IsComputed(item) && (needsMore || GetInternalDataValue(item).IsValid()))
        << DataTypeInfo(type).name << " is not in computed_values.cpp";
  }
}

TEST_F(Catalogue, NamesReadings) {
  const struct {
    int layout;
    tDataIdent item;
    const char* name;
    const char* abbreviated;
  } cases[] = {
      {0, {kSpeedData, 9}, "Unknown Speed1", "S:UKN1"},
      {0, {kTemperatureData, 12}, "Temperature 3", ":TMP3"},
      {0, {kTemperatureData, kOilTemperature}, "Oil Temp", "T:OIL"},
      {0, {kTemperatureData, 36}, "Temp", "T"},
      {0, {kEngineRpmData, 0, 1}, "Engine RPM", "RPM"},
      {3, {kEngineRpmData, 0, 1}, "Engine RPM : STBD", "RPM (S)"},
      {5, {kEngineRpmData, 0, 1}, "Engine RPM : CNTR", "RPM (C)"},
      {3, {kPressureData, kOilPressure, 1}, "Oil Pressure : STBD", "P:OIL (S)"},
      {3, {kTemperatureData, kEngineTemperature}, "Engine Temp : PORT", "T:ENG (P)"},
      {3, {kTemperatureData, kBatteryTemperature}, "Battery Temp", "T:BAT"},
      {3, {kLevelData, kFuelFluid}, "Fuel Level : PORT", "L:FUL (P)"},
      {3, {kLevelData, 1}, "Water Level", "L:WTR"},
      {3, {kPressureData, kPipePressure}, "Water Pressure", "P:WTR"},
      {2, {kLevelData, kOilFluid, 1}, "Oil Level : STBD", "L:OIL (S)"},
      {0, {kDataTypes}, "---", "---"},
  };
  for (const auto& c : cases) {
    BusData()->fuel.SetLayout({c.layout});
    EXPECT_EQ(GetDataDisplayName(c.item), c.name);
    EXPECT_EQ(GetDataDisplayName(c.item, true), c.abbreviated);
  }
  const auto item = Report({kLevelData}, 1);
  SetValueCaption(item, "Day tank");
  Report({kLevelData}, 2);
  EXPECT_EQ(GetDataDisplayName(GetDataValue(item)), "Day tank");
  for (const int tank : {0, 1}) Report(DataIdent(kLevelData, 1, tank), 50, 2);
  EXPECT_EQ(GetDataDisplayName(DataIdent(kLevelData, 1, 1)), "Water Level 2");
  BusData()->fuel.SetLayout({3});
  constexpr int kNotSetUp = 255;
  for (const int tank : {2, 3, kNotSetUp}) Report(DataIdent(kLevelData, kFuelFluid, tank), 50, 2);
  EXPECT_EQ(GetDataDisplayName(DataIdent(kLevelData, kFuelFluid, 1)), "Fuel Level : STBD");
  EXPECT_EQ(GetDataDisplayName(DataIdent(kLevelData, kFuelFluid, 3)), "Fuel Level 4");
  EXPECT_EQ(GetDataDisplayName(DataIdent(kLevelData, kFuelFluid, kNotSetUp)), "Fuel Level");
  for (const int exhaust : {0, 1}) Report(DataIdent(kTemperatureData, 14, exhaust), 50, 2);
  EXPECT_EQ(GetDataDisplayName(DataIdent(kTemperatureData, 14, 1)), "Temperature 5 : 2");
  EXPECT_EQ(GetDataDisplayName(DataIdent(kTemperatureData, 14, 1), true), ":TMP5 : 2");
  EXPECT_EQ(GetDataDisplayName(Report({kBatteryVoltageData}, 1200).data), "Voltage");
  Report(DataIdent(kBatteryVoltageData, 0, 1), 1200, 2);
  EXPECT_EQ(GetDataDisplayName(DataIdent(kBatteryVoltageData)), "Voltage 1");
}

TEST_F(Catalogue, OnlyWhoMeasuresAnEngineIsCalledAfterIt) {
  BusData()->fuel.SetLayout({2});
  const auto nameOf = [](std::uint32_t number, int type, const char* name) {
    tN2kDevice& device = Device(number, kEngineDevice);
    device.name = name;
    device.instance = static_cast<std::uint8_t>(number);
    device.values.Refresh(tDataValue::Of({type}, 1));
    return GetDeviceDisplayName(device);
  };
  EXPECT_EQ(nameOf(0, kEngineRpmData, "Gateway"), "Gateway PORT");
  EXPECT_EQ(nameOf(1, kEngineRpmData, "Gateway"), "Gateway STBD");
  EXPECT_EQ(nameOf(2, kBatteryVoltageData, "Battery"), "Battery");
  Report(DataIdent(kEngineRpmData, 0, 1), 900, 0);
  EXPECT_EQ(GetDeviceDisplayName(Device(0)), "Gateway") << "it tells of both";
}

TEST_F(Catalogue, ADeviceOfNoListedMakerOrKindGoesByItsModel) {
  constexpr std::uint32_t kListed = 137U << 21, kOther = 1000U << 21;
  constexpr int kSounder = 130;
  const struct {
    std::uint32_t maker;
    int function;
    const char* atFirst;
    const char* thenModel;
  } cases[] = {{kListed, 0, "Manufacturer 137 Unknown Device", "Water sender"},
               {kListed, kSounder, "Manufacturer 137 Depth Sounder", nullptr},
               {kOther, kSounder, "Unknown Depth Sounder", "Water sender"},
               {kOther, 0, "Unknown Device", "Water sender"}};
  for (const auto& [maker, function, atFirst, thenModel] : cases) {
    tN2kDevice device = Device(maker);
    device.ident.name.deviceFunction = static_cast<std::uint8_t>(function);
    EXPECT_EQ(GetDeviceDisplayName(device), atFirst);
    device.name = "Water sender";
    EXPECT_EQ(GetDeviceDisplayName(device), thenModel ? thenModel : atFirst);
  }
}

TEST_F(Catalogue, FindsASourceOnlyWhenAskedTo) {
  const auto item = Report({kEngineRpmData, 0, 1}, 900);
  tDeviceDataIdent found;
  EXPECT_FALSE(FindDataSource(item.data, found));
  EXPECT_FALSE(FindDataSource({kEngineRpmData, 0, 255, tDataIdent::kFindSource}, found));
  EXPECT_TRUE(FindDataSource(
      {kEngineRpmData, 0, 255, tDataIdent::kFindSource | tDataIdent::kWildcard}, found));
  EXPECT_TRUE(found.Matches(item));
  EXPECT_TRUE(FindDataSource({kOdometerData, 0, 0, tDataIdent::kAutomatic}, found));
  EXPECT_EQ(found.device.deviceclass, tDeviceClass::Computed);

  found = Report({kDepthData}, 9);
  EXPECT_FALSE(FindDataSource(found.data, found));
  EXPECT_EQ(found.device.deviceclass, tDeviceClass::N2kDevice);

  EXPECT_TRUE(IsDataTypeOffered(item, {}));
  EXPECT_FALSE(IsDataTypeOffered({{}, {kFuelRemainingData}}, {}));
  Report({kEngineRpmData, 0, 1}, 900, 2);
  EXPECT_EQ(CollectDataSources(item.data).size(), 2U);
}

TEST_F(Catalogue, ANewDeviceStandsInForABrokenOne) {
  const auto item = Report({kEngineRpmData, 0, 1}, 900);
  const auto shown = [&] {
    const tDataValue value = GetDataValue(item);
    return value.IsValid() ? value.value : 0;
  };
  const auto nextDay = [] {
    BusData()->devices.Save();
    *BusData() = {};
    BusData()->devices.Load();
  };
  Report({kEngineRpmData, 0, 1}, 700, 7);
  Report({kEngineRpmData, 0, 1}, 900);
  BusData()->devices.Remove(item.device.name);
  EXPECT_EQ(shown(), 0) << "the other one has always been beside it";
  nextDay();
  Report({kEngineRpmData, 0, 1}, 700, 7);
  EXPECT_EQ(shown(), 0) << "on earlier days, too";
  constexpr int kDisplay = 205;
  Report({kEngineRpmData, 0, 1}, 500, kDisplay);
  EXPECT_EQ(shown(), 0) << "somebody may practise there";

  for (const char* when : {"at once", "and from then on"}) {
    Report({kEngineRpmData, 0, 1}, 800, 8);
    EXPECT_EQ(shown(), 800) << when;
    nextDay();
  }
  BusData()->devices.Remove(Device(8).ident.name);
  for (int word = 0; word < 2; ++word) Report({kEngineRpmData, 0, 1}, 900);
  BusData()->devices.Remove(item.device.name);
  Report({kEngineRpmData, 0, 1}, 800, 8);
  EXPECT_EQ(shown(), 800) << "after the old one was tried once more";
  Report({kEngineRpmData, 0, 1}, 750, kConverter);
  EXPECT_EQ(shown(), 800) << "the one of its class";
  BusData()->devices.Remove(Device(8).ident.name);
  EXPECT_EQ(shown(), 750) << "which another make has none of";

  Report({kEngineRpmData, 0, 1}, 800, 8);
  Report({kEngineRpmData, 0, 1}, 600, 9);
  EXPECT_EQ(shown(), 0) << "which of the two?";
  Report({kEngineRpmData, 0, 1}, 900);
  EXPECT_EQ(shown(), 900) << "it was only off";
}

TEST_F(Catalogue, ASensorThatWasMovedTellsOfItsNewPlace) {
  const auto item = Report({kEngineRpmData, 0, 1}, 900);
  const auto afterItFellSilent = [&](int engine, int instance) {
    bench::Wait(11000);
    BusData()->devices.Age(false);
    Device(1).ident.name.deviceInstance = static_cast<std::uint8_t>(instance);
    Report(DataIdent(kEngineRpmData, 0, engine), 800);
    return GetDataValue(item).IsValid();
  };
  EXPECT_FALSE(afterItFellSilent(0, 0)) << "it tells of two engines, and one has stopped";
  EXPECT_TRUE(afterItFellSilent(0, 5));
}

TEST_F(Catalogue, OnlyASensorForOneThingHasMovedWhenAnotherReadingIsThere) {
  const struct {
    int type;
    tDataIdent before;
    tDataIdent now;
    bool hasMoved;
  } cases[] = {
      {kTemperatureDevice, {kTemperatureData, 3}, {kTemperatureData, 5}, true},
      {kFluidLevelDevice, {kLevelData, kFuelFluid, 1}, {kLevelData, kOilFluid}, true},
      {kStorageDevice, {kLevelData, kFuelFluid}, {kLevelData, kFuelFluid, 1}, false},
  };
  for (const auto& c : cases) {
    const auto from = static_cast<std::uint32_t>(c.type);
    Device(from, c.type).ident.deviceflags = tDeviceIdent::kOwnProduct;
    const auto now = Report(c.now, 20, from);
    EXPECT_EQ(GetDataValue({now.device, c.before}).IsValid(), c.hasMoved) << c.type;
  }
}

TEST_F(Catalogue, SilentDevicesAreAskedThenDropped) {
  const auto item = Report({kDepthData}, 5);
  const auto after = [&](int ms, bool isUpdating = false) {
    bench::Wait(ms);
    return BusData()->devices.Age(isUpdating).size();
  };
  EXPECT_EQ(after(9000, true), 0U);
  EXPECT_TRUE(GetDataValue(item).IsValid());
  EXPECT_EQ(after(1500), 0U);
  EXPECT_FALSE(GetDataValue(item).IsValid());
  EXPECT_EQ(after(3000), 1U);
  after(4100);
  EXPECT_EQ(GetDataSource(item.device).state, tDeviceState::NotResponding);
  after(5);
  EXPECT_EQ(BusData()->devices.Count(), 0);
}

TEST_F(Catalogue, DevicesAreThereAgainWithoutTheirReadings) {
  const auto item = Report({kLevelData, 1, 2}, 50);
  SetValueCaption(item, "Bow");
  tN2kDevice& named = Device(2);
  named.name = "Mine";
  named.ident.deviceflags = tDeviceIdent::kNamedByUser;
  BusData()->devices.Save();
  *BusData() = {};
  BusData()->devices.Load();
  EXPECT_EQ(Device(2).name, "Mine");
  EXPECT_EQ(GetDataValue(item).text, "Bow");
  EXPECT_EQ(Shown(item), "---|%");
  EXPECT_FALSE(GetDataValue(item).IsValid());
}

TEST_F(Catalogue, ADeviceThatComesBackHasTheUsersNames) {
  const auto item = Report({kLevelData, 1, 2}, 50);
  SetValueCaption(item, "Bow");
  Device(1).name = "Mine";
  Device(1).ident.deviceflags = tDeviceIdent::kNamedByUser;
  bench::Wait(11000);
  Device(1).values.Expire();  // readings go first
  BusData()->devices.Remove(item.device.name);
  *BusData() = {};
  BusData()->devices.Load();
  BusData()->devices.Remove(item.device.name);
  Report({kLevelData, 1, 2}, 40);
  EXPECT_EQ(Device(1).name, "Mine");
  EXPECT_EQ(GetDataValue(item).text, "Bow");
}

TEST_F(Catalogue, ACaptionWaitsForADeviceThatTheUnitHasYetToHear) {
  const tDeviceDataIdent item{Device(99).ident, {kEngineRpmData}};
  *BusData() = {};
  SetValueCaption(item, "Diesel");
  BusData()->devices.Save();
  *BusData() = {};
  BusData()->devices.Load();
  EXPECT_EQ(GetDataValue(item).text, "Diesel");
  EXPECT_FALSE(BusData()->devices.History().Knows(item.device.name));
  Report(item.data, 900, 99);
  EXPECT_EQ(GetDataValue(item).text, "Diesel");
}

TEST_F(Catalogue, TheCaptionOfThePositionStaysWithoutItsReceiver) {
  const tDeviceDataIdent speed{Device(1).ident, {kSpeedData}};
  GPS().SetSubstituteGpsSource(speed.device);
  SetValueCaption(speed, "SOG");
  GPS().SetSubstituteGpsSource(tDeviceIdent(tDeviceClass::Gps));
  EXPECT_EQ(GetDataValue(tDeviceDataIdent(speed.data)).text, "SOG");
}

TEST_F(Catalogue, FuelRemainingFollowsTheLayout) {
  using tMaybe = std::optional<double>;
  const struct {
    int layout;
    std::vector<double> used;  // by engine
    tMaybe level;              // of the first tank
    tMaybe first, second, vessel;
  } cases[] = {
      {0, {10}, 20, 90, {}, {}},
      {0, {}, 20, 20, {}, {}},
      {1, {10}, {}, 95, 95, {}},
      {1, {210}, {}, {}, {}, {}},
      {2, {10, 30}, {}, 60, {}, 60},
      {3, {10, 30}, {}, 90, 70, 160},
      {3, {}, {}, {}, {}, {}},
      // The other engine may have used any amount.
      {2, {10}, 20, 20, {}, 20},
      {2, {10}, {}, {}, {}, {}},
      // Somebody has filled up without telling.
      {0, {130}, 20, 20, {}, {}},
      {0, {130}, {}, {}, {}, {}},
  };
  for (const auto& c : cases) {
    *BusData() = {};
    tFuelComputer& fuel = BusData()->fuel;
    fuel.SetLayout({c.layout});
    for (const tBoatPlace tank : {kPortPlace, kCentrePlace, kStarboardPlace})
      fuel.SetCapacity(tank, 100);
    for (int i = 0; i < std::ssize(c.used); ++i) Report(DataIdent(kFuelUsedData, 0, i), c.used[i]);
    if (c.level) Report({kLevelData}, *c.level);
    for (int second = 0; second < 2; ++second) fuel.Update(BusData()->devices, {});
    EXPECT_EQ(fuel.Value({kFuelRemainingData, 0, 0}), c.first) << c.layout;
    EXPECT_EQ(fuel.Value({kFuelRemainingData, 0, 1}), c.second) << c.layout;
    EXPECT_EQ(fuel.Value({kVesselFuelRemainingData}), c.vessel) << c.layout;
  }
}

TEST_F(Catalogue, ASmallTankGivesNoMoreThanItHolds) {
  tFuelComputer& fuel = BusData()->fuel;
  fuel.SetLayout({1});
  fuel.SetCapacity(kPortPlace, 100);
  fuel.SetCapacity(kStarboardPlace, 20);
  Report({kFuelUsedData}, 60);
  fuel.Update(BusData()->devices, {});
  EXPECT_EQ(fuel.Value({kFuelRemainingData, 0, 0}), 60);
  EXPECT_EQ(fuel.Value({kFuelRemainingData, 0, 1}), 0);
}

TEST_F(Catalogue, TheLayoutGrowsWithWhatIsHeardUntilItIsTold) {
  tFuelComputer& fuel = BusData()->fuel;
  const auto after = [&](const tDataIdent& reading, std::uint32_t from = 1) {
    Report(reading, 50, from);
    return std::pair(fuel.Layout().Engines(), fuel.Layout().Tanks());
  };
  EXPECT_EQ(after(DataIdent(kBatteryVoltageData, 0, 2)), std::pair(1, 1));
  EXPECT_EQ(after(DataIdent(kEngineRpmData, 0, 1)), std::pair(2, 1));
  EXPECT_EQ(after(DataIdent(kLevelData, kFuelFluid, 1)), std::pair(2, 2));
  EXPECT_EQ(after(DataIdent(kPressureData, kOilPressure, 2)), std::pair(3, 3));
  EXPECT_EQ(after(DataIdent(kEngineRpmData, 0, 0)), std::pair(3, 3));

  fuel.Restore({});
  constexpr int kNotSetUp = 255;
  for (const int ours : {1, 2}) {
    Device(ours).ident.devicetype = kEngineDevice;
    Device(ours).ident.deviceflags = tDeviceIdent::kOwnProduct;
    EXPECT_EQ(after(DataIdent(kFuelRateData, 0, kNotSetUp), ours), std::pair(ours, 1));
  }
  fuel.Restore({.centre = 50});
  EXPECT_EQ(after(DataIdent(kEngineRpmData, 0, 1)), std::pair(1, 1)) << "the user knows better";
}

TEST_F(Catalogue, ARangeNeedsTheRateOfEachEngine) {
  tFuelComputer& fuel = BusData()->fuel;
  fuel.SetLayout({3});
  for (const int place : {0, 1}) {
    EXPECT_FALSE(fuel.Value({kWaterRangeData}));
    fuel.SetCapacity(place == 0 ? kPortPlace : kStarboardPlace, 100);
    Report(DataIdent(kLevelData, kFuelFluid, place), place == 0 ? 50 : 10);
    Report(DataIdent(kFuelRateData, 0, place), 5);
    fuel.Update(BusData()->devices, {10, {}});
  }
  EXPECT_EQ(fuel.Value({kWaterRangeData}), 20);
}

TEST_F(Catalogue, ASilentEngineHasStillUsedItsFuel) {
  struct tSeen {
    std::optional<double> used, left, rate, range;
    bool operator==(const tSeen&) const = default;
  };
  const auto after = [](double portRate) {
    *BusData() = {};
    tFuelComputer& fuel = BusData()->fuel;
    fuel.SetLayout({2});
    fuel.SetCapacity(kCentrePlace, 100);
    for (int engine = 0; engine < 2; ++engine) {
      Report(DataIdent(kFuelUsedData, 0, engine), 10, 1 + engine);
      Report(DataIdent(kFuelRateData, 0, engine), engine == 0 ? portRate : 5, 1 + engine);
    }
    for (int second = 0; second < 2; ++second) fuel.Update(BusData()->devices, {10, {}});
    BusData()->devices.Remove(Device(1).ident.name);
    fuel.Update(BusData()->devices, {10, {}});
    const auto value = [&](int type) { return fuel.Value(DataIdent(type)); };
    return tSeen{value(kVesselFuelUsedData), value(kFuelRemainingData), value(kVesselFuelRateData),
                 value(kWaterRangeData)};
  };
  EXPECT_EQ(after(0), (tSeen{20, 80, 5, 160})) << "it was off";
  EXPECT_EQ(after(5), (tSeen{20, 80, {}, {}}));
}

TEST_F(Catalogue, ASilentSensorLeavesItsLastFigure) {
  const tValueOptions lit{.showInvalid = true};
  const auto item = Report({kPressureData, kOilPressure}, 50);
  SetValueCaption(item, "Oil, old engine");
  EXPECT_EQ(Shown(item), "50.00|PSI");
  BusData()->devices.Remove(item.device.name);
  EXPECT_EQ(Shown(item), "|PSI");
  EXPECT_EQ(Shown(item, lit), "50.00|PSI");
  EXPECT_EQ(GetDataDisplayName(GetDataValue(item)), "Oil, old engine");

  const auto other = Report({kPressureData, kOilPressure}, 40, 2);
  Device(2).values.Refresh(tDataValue::Of(other.data, std::nullopt));
  EXPECT_EQ(Shown(other, lit), "40.00|PSI");
  EXPECT_EQ(Shown({Device(3).ident, other.data}), "---|PSI");
}

TEST_F(Catalogue, AnIdleEngineHasNoEconomyAndAnUnknownTankNoRemainder) {
  Report({kFuelRateData}, 0);
  Report({kLevelData}, 50);
  tFuelComputer& fuel = BusData()->fuel;
  fuel.Update(BusData()->devices, {std::nullopt, 5});
  EXPECT_EQ(fuel.Value({kGroundEconomyData}), 0);
  EXPECT_FALSE(fuel.Value({kWaterEconomyData}));
  EXPECT_FALSE(fuel.Value({kFuelRemainingData}));
}

tDeviceDataIdent FromXml(const std::string& element) {
  const std::string text = "<?xml version=\"1.0\"?>\n" + element;
  tDeviceDataIdent item;
  tXmlReader reader;
  reader.OpenMemory({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
  reader.Parse({DeviceDataIdentElement(item)});
  return item;
}

TEST_F(Catalogue, ItemsGoThroughXml) {
  tDeviceDataIdent item(tDataIdent{kLevelData, 4, 2, 7});
  item.device.name = {1857U << 21 | 99, 3, 170, 80, 0x45};
  item.device.address = tDeviceIdent::kNoAddress;
  const std::string xml = DeviceDataIdentXml(item);
  EXPECT_TRUE(
      xml.starts_with("<devicedataident>\n<deviceident>\n<devicename>\n<uniqueid>99</uniqueid>\n"));
  item.data.dataflags = 5 | tDataIdent::kFindSource;
  EXPECT_EQ(FromXml(xml), item);

  const auto typed = [](const std::string& type) {
    return FromXml(
        "<devicedataident><deviceident><deviceclass>9</deviceclass></deviceident><dataident>"
        "<datatype>" +
        type + "</datatype></dataident></devicedataident>");
  };
  EXPECT_EQ(typed("water temp").data, DataIdent(kTemperatureData));
  EXPECT_EQ(typed("Oil Fuel Level").data, DataIdent(kLevelData, kOilFluid));
  EXPECT_EQ(typed("88"), tDeviceDataIdent());
}

}  // namespace
