#pragma once

#include "userdata/data_ident.h"

/** The kinds of readings: tDataIdent::datatype. Page layouts store the numbers. */
enum tDataType : int {
  // Of the position source
  kAltitudeData = 0,
  kPositionData = 1,
  kLatitudeData = 2,  // a box of this type shows the whole position
  kLongitudeData = 3,
  kPositionErrorData = 4,
  kTrackData = 5,  // course over ground

  // On the way to a destination
  kBearingData = 6,
  kCdiData = 7,
  kLegCourseData = 8,
  kOffCourseData = 9,
  kDestinationData = 10,
  kDistanceData = 11,
  kSteerArrowData = 12,
  kArrivalData = 13,
  kTravelTimeData = 14,
  kUtcArrivalData = 15,
  kTotalArrivalData = 16,
  kTotalTravelData = 17,
  kTotalUtcArrivalData = 18,
  kTotalDistanceData = 19,

  // Of the unit
  kOdometerData = 20,
  kTripDistanceData = 21,
  kTripTimeData = 22,
  kDateData = 23,
  kLocalTimeData = 24,
  kUtcTimeData = 25,
  kUnitHoursData = 26,
  kInternalTemperatureData = 27,
  kThermistorData = 28,
  kSupplyVoltageData = 29,

  // From several sources
  kSpeedData = 30,        // modifier: tSpeedKind
  kTemperatureData = 31,  // modifier: tTemperatureKind
  kPressureData = 32,     // modifier: tPressureKind
  kDepthData = 33,
  kSecondDepthData = 34,
  kWaterDistanceData = 35,

  // From the network
  kEngineRpmData = 36,
  kEngineTrimData = 37,
  kAlternatorData = 38,
  kFuelRateData = 39,
  kEngineLoadData = 40,
  kEngineTorqueData = 41,
  kRatedRpmData = 42,
  kLevelData = 43,     // modifier: tFluid
  kCapacityData = 44,  // the same
  kFuelUsedData = 45,
  kTripFuelData = 46,
  kSeasonFuelData = 47,
  kKValueData = 48,
  kBatteryVoltageData = 49,
  kBatteryCurrentData = 50,
  kTrimTabsData = 51,
  kPortTrimTabData = 52,
  kStarboardTrimTabData = 53,
  kHeadingData = 54,
  kRateOfTurnData = 55,
  kYawData = 56,
  kPitchData = 57,
  kRollData = 58,
  kVariationData = 59,

  // Worked out by the fuel computer
  kWaterEconomyData = 60,
  kGroundEconomyData = 61,
  kFuelRemainingData = 62,
  kWaterRangeData = 63,
  kGroundRangeData = 64,
  kVesselFuelUsedData = 65,
  kVesselTripFuelData = 66,
  kVesselSeasonFuelData = 67,
  kVesselFuelRateData = 68,
  kVesselWaterEconomyData = 69,
  kVesselGroundEconomyData = 70,
  kVesselFuelRemainingData = 71,

  kRadarStatusData = 72,
  kRadarRangeData = 73,
  kRadarGainData = 74,
  kRadarSeaClutterData = 75,
  kRadarRainClutterData = 76,
  kRadarInterferenceData = 77,

  // From the network
  kEngineHoursData = 78,
  kEngineSettingData = 79,  // these three are settings of devices, and never shown in a box
  kFullLimitData = 80,
  kEmptyLimitData = 81,
  kWindDirectionData = 82,
  kAngleReferenceData = 83,
  kHumidityData = 84,
  kRudderData = 85,
  kGearData = 86,

  kDataTypes,  // how many there are: a new one stands before it
  kNoData = tDataIdent::kNone,
};
static_assert(kDataTypes <= kNoData,
              "stored pages mean no reading by 88: give it a row of its own, and go on behind it");

enum tSpeedKind : int {
  kOverGround = 0,
  kThroughWater = 1,
  kPitotSpeed = 2,
  kClosingSpeed = 3,
  kAverageSpeed = 4,
  kMaximumSpeed = 5,
  kWindSpeed = 6,
};

/** Up to 8 as the network numbers the places of sensors. */
enum tTemperatureKind : int {
  kWaterTemperature = 0,
  kOutsideTemperature = 1,
  kInsideTemperature = 2,
  kFirstNumberedTemperature = 10,
  kEngineTemperature = 32,
  kOilTemperature = 34,
  kBatteryTemperature = 35,
};

enum tPressureKind : int {
  kAirPressure = 0,
  kBoostPressure = 2,
  kOilPressure = 3,
  kCoolantPressure = 4,
  kFuelPressure = 5,
  kPipePressure = 7,  // of water that cools no engine
};

enum tFluid : int { kFuelFluid = 0, kOilFluid = 4, kUnknownFluid = 6 };

constexpr tDataIdent DataIdent(int type, int modifier = 0, int instance = 0) {
  return {type, static_cast<std::uint8_t>(modifier), static_cast<std::uint8_t>(instance)};
}
