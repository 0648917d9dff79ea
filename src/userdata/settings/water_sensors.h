#pragma once

#include <array>

#include "core/settings_record.h"
#include "userdata/n2k_name.h"
#include "userdata/settings/record_owner.h"

/** Depths in feet. */
struct tSonarAlarmSettings {
  bool shallowOn = false;
  float shallowDepth = 1;
  bool deepOn = false;
  float deepDepth = 100;
  bool zoneOn = false;
  float zoneTop = 20;
  float zoneBottom = 40;
  bool fishOn = false;

  void Fields(auto& record) {
    record.Bool(shallowOn).Float(shallowDepth).Bool(deepOn).Float(deepDepth);
    record.Bool(zoneOn).Float(zoneTop, zoneBottom).Bool(fishOn);
  }
};
inline constexpr tSettingsRecord<tSonarAlarmSettings> kSonarAlarmSettings{
    .number = 9, .onSave = TellOwner<tSonarAlarmSettings>};

/** The limit in whole units of the user: a shallow alarm never comes later than it says. */
constexpr int ShownShallowLimit(double depth) {
  constexpr double kStoredAsFloat = 0.001;
  return static_cast<int>(depth + kStoredAsFloat);
}

struct tSonarCalibration {
  float keelOffset = 0;           // feet, added to every depth
  std::int16_t speedPercent = 0;  // added to every water speed

  void Fields(auto& record) { record.Float(keelOffset).Int16(speedPercent); }
};
inline constexpr tSettingsRecord<tSonarCalibration> kSonarCalibration{
    .number = 10, .onSave = TellOwner<tSonarCalibration>};

/** What the boat's network can tell of the water, one thing for each sensor. */
struct tWaterSensor {
  enum tKind : std::size_t {
    Sounder,
    SpeedSensor,
    Thermometer,  // at the first plug; the others follow
  };
  static constexpr std::size_t kPlugs = 3;
  static constexpr std::size_t kCount = Thermometer + kPlugs;
};

/** The boat has such a sensor, even while that is silent. */
struct tBoatSensors {
  std::array<bool, tWaterSensor::kCount> has{};
  bool hasPlotter = false;  // of another make, with a transducer of its own
  std::array<tN2kName, tWaterSensor::kCount> inUse{};  // of several, the one that counted last

  void Fields(auto& record) {
    record.Bool(has, hasPlotter);
    for (tN2kName& name : inUse) record.Part(name);
  }
  bool operator==(const tBoatSensors&) const = default;
};
inline constexpr tSettingsRecord<tBoatSensors> kBoatSensors{.number = 141};

struct tWaterDistanceLog {
  double nauticalMiles = 0;
  void Fields(auto& record) { record.Double(nauticalMiles); }
};
inline constexpr tSettingsRecord<tWaterDistanceLog> kWaterDistanceLog{.number = 13};
