#include "n2k/data/data_types.h"

#include <algorithm>
#include <iterator>

namespace {

using enum tUnitClass;
using enum tSubject;
using tUnder = tDataCategory;

// clang-format off
constexpr tDataTypeInfo kDataTypeTable[] = {
    {kAltitudeData, "Altitude", "ALT", Altitude, tUnder::Gps, "Height above sea level", Receiver},
    {kPositionData, "Position", "Position", Special, tUnder::Gps, "Present position", Receiver},
    {kLatitudeData, "Position", "Position", Special, tUnder::Gps, "Present position", Receiver},
    {kLongitudeData, "Position", "Position", Special, tUnder::Gps, "Present position", Receiver},
    {kPositionErrorData, "Position Error", "EPE", PositionError, tUnder::Gps, "Estimated error of the position", Receiver},
    {kTrackData, "Track", "TRK", Direction, tUnder::Gps, "Direction of travel over ground", Receiver},
    {kBearingData, "Bearing", "BRG", Direction, tUnder::Navigation, "Direction to the destination", Receiver},
    {kCdiData, "CDI Graphic", "CDI", Special, tUnder::Navigation, "Distance from the course line", Receiver},
    {kLegCourseData, "Course", "CRS", Direction, tUnder::Navigation, "Direction of the course line", Receiver},
    {kOffCourseData, "Off Course", "XTK", Distance, tUnder::Navigation, "Distance from the course line", Receiver},
    {kDestinationData, "Destination", "DTN", Special, tUnder::Navigation, "Name of the destination", Receiver},
    {kDistanceData, "Distance", "DST", Distance, tUnder::Navigation, "Distance to the destination", Receiver},
    {kSteerArrowData, "Steer Arrow", "STR", Distance, tUnder::Navigation, "Direction to the destination", Receiver},
    {kArrivalData, "Arrival Time", "ETA", TimeOfDay, tUnder::Route, "Arrival at the next waypoint", Receiver},
    {kTravelTimeData, "Travel Time", "ETE", Duration, tUnder::Route, "Time to the next waypoint", Receiver},
    {kUtcArrivalData, "UTC Arrival", "U-ETA", TimeOfDay, tUnder::Route, "Arrival at the next waypoint", Receiver},
    {kTotalArrivalData, "Total Arrival", "T-ETA", TimeOfDay, tUnder::Route, "Arrival at the end of the route", Receiver},
    {kTotalTravelData, "Total Travel", "T-ETE", Duration, tUnder::Route, "Time to the end of the route", Receiver},
    {kTotalUtcArrivalData, "T-UTC Arrival", "T-UTC", TimeOfDay, tUnder::Route, "Arrival at the end of the route", Receiver},
    {kTotalDistanceData, "Total Distance", "T-DST", Distance, tUnder::Route, "Distance to the end of the route", Receiver},
    {kOdometerData, "Odometer", "ODO", Distance, tUnder::Trip, "All the distance traveled", Receiver},
    {kTripDistanceData, "Trip Distance", "TRP-D", Distance, tUnder::Trip, "Distance since the trip began", Receiver},
    {kTripTimeData, "Trip Time", "TRP-T", Duration, tUnder::Trip, "Time under way on this trip", Receiver},
    {kDateData, "Date", "Date", Date, tUnder::Clock, "Local date and time", Receiver},
    {kLocalTimeData, "Local Time", "Time", TimeOfDay, tUnder::Clock, "Local date and time", Receiver},
    {kUtcTimeData, "UTC Time", "UTC", TimeOfDay, tUnder::Clock, "Coordinated universal time", Receiver},
    {kUnitHoursData, "Hours Used", "HRS", Hours, tUnder::Clock, "Hours of operation"},
    {kInternalTemperatureData, "Internal Temp.", "ITR:T", Temperature, tUnder::Internal, "Measured inside the unit"},
    {kThermistorData, "Thermistor Resistance", "THR:RS", Voltage, tUnder::Internal, "Measured inside the unit"},
    {kSupplyVoltageData, "Voltage", "VLT", Voltage, tUnder::Internal, "Supply voltage of the unit"},
    {kSpeedData, "Speed", "S##speed", Speed, tUnder::Several, "Speed"},
    {kTemperatureData, "Temp", "T##temperature", Temperature, tUnder::Several, "Temperature"},
    {kPressureData, "Pressure", "P##pressure", Pressure, tUnder::Several, "Pressure"},
    {kDepthData, "Depth", "DPH", Depth, tUnder::Several, "Depth of the water"},
    {kSecondDepthData, "Depth", "DPH", Depth, tUnder::Sonar, "Depth of the water"},
    {kWaterDistanceData, "Water Distance", "WTR:D", Distance, tUnder::Several, "Distance through the water"},
    {kEngineRpmData, "Engine RPM", "RPM", Revolutions, tUnder::Network, "Engine revolutions per minute", Engine},
    {kEngineTrimData, "Engine Trim", "ENG:TM", Trim, tUnder::Network, "Tilt of the engine", Engine},
    {kAlternatorData, "Alternator Voltage", "ALR:V", Voltage, tUnder::Network, "Charging voltage of the engine", Engine},
    {kFuelRateData, "Fuel Rate", "FUL:RT", FuelFlow, tUnder::Network, "Fuel used per hour", Engine},
    {kEngineLoadData, "Percent Engine Load", "ENG:LD", Percent, tUnder::Network, "Share of the engine's maximum", Engine},
    {kEngineTorqueData, "Percent Engine Torque", "ENG:TQ", Percent, tUnder::Network, "Share of the engine's maximum", Engine},
    {kRatedRpmData, "Rated RPM", "RPM:R", Revolutions, tUnder::Network, "Highest rated engine speed", Engine},
    {kLevelData, "Level", "L##level", Percent, tUnder::Network, "Level in the tank", Tank},
    {kCapacityData, "Capacity", "CP", Volume, tUnder::Network, "Size of the tank", Tank},
    {kFuelUsedData, "Fuel Used", "FSD", Volume, tUnder::Network, "Fuel used since filling up", Engine},
    {kTripFuelData, "Fuel Used : Trip", "FSD:T", Volume, tUnder::Network, "Fuel used on this trip", Engine},
    {kSeasonFuelData, "Fuel Used : Seasonal", "FSD:S", Volume, tUnder::Network, "Fuel used this season", Engine},
    {kKValueData, "K-Value", "K-Value", Number, tUnder::Network, "Calibration of the flow sensor"},
    {kBatteryVoltageData, "Voltage", "VLT", Voltage, tUnder::Network, "Measured at the battery"},
    {kBatteryCurrentData, "Battery Current", "BAT:C", Current, tUnder::Network, "Measured at the battery"},
    {kTrimTabsData, "Trim Tabs", "TTB", Trim, tUnder::Network, "Position of the trim tabs"},
    {kPortTrimTabData, "PORT Trim Tab", "TTB (P)", Trim, tUnder::Network, "Position of the trim tabs"},
    {kStarboardTrimTabData, "STBD Trim Tab", "TTB (S)", Trim, tUnder::Network, "Position of the trim tabs"},
    {kHeadingData, "Heading", "HDG", Direction, tUnder::Network, "Direction of the bow"},
    {kRateOfTurnData, "Rate Of Turn", "ROT", Revolutions, tUnder::Network, "How fast the heading changes"},
    {kYawData, "Vessel Yaw", "YAW", Angle, tUnder::Network, "Attitude of the vessel"},
    {kPitchData, "Vessel Pitch", "PCH", Angle, tUnder::Network, "Attitude of the vessel"},
    {kRollData, "Vessel Roll", "ROL", Angle, tUnder::Network, "Attitude of the vessel"},
    {kVariationData, "Magnetic Variation", "MAG", Angle, tUnder::Network, "Angle from true to magnetic north"},
    {kWaterEconomyData, "Fuel Economy: WTR", "FUL:E", Economy, tUnder::Fuel, "Distance per unit of fuel", Engine},
    {kGroundEconomyData, "Fuel Economy: GPS", "ECO:G", Economy, tUnder::Fuel, "Distance per unit of fuel", Engine},
    {kFuelRemainingData, "Fuel Remaining", "FUL:RM", Volume, tUnder::Fuel, "Fuel left on board", Tank},
    {kWaterRangeData, "Fuel Range: WTR", "RNG:W", Distance, tUnder::Fuel, "How far the fuel will last"},
    {kGroundRangeData, "Fuel Range: GPS", "RNG:G", Distance, tUnder::Fuel, "How far the fuel will last"},
    {kVesselFuelUsedData, "Vessel Fuel Used", "FSD (V)", Volume, tUnder::Fuel, "Fuel used since filling up"},
    {kVesselTripFuelData, "Vessel Fuel Used : Trip", "FSD:T (V)", Volume, tUnder::Fuel, "Fuel used on this trip"},
    {kVesselSeasonFuelData, "Vessel Fuel Used : Seasonal", "FSD:S (V)", Volume, tUnder::Fuel, "Fuel used this season"},
    {kVesselFuelRateData, "Vessel Fuel Rate", "FUL:RT (V)", FuelFlow, tUnder::Fuel, "Fuel used per hour"},
    {kVesselWaterEconomyData, "Vessel Economy: WTR", "ECO:W (V)", Economy, tUnder::Fuel, "Distance per unit of fuel"},
    {kVesselGroundEconomyData, "Vessel Economy: GPS", "ECO:G (V)", Economy, tUnder::Fuel, "Distance per unit of fuel"},
    {kVesselFuelRemainingData, "Vessel Fuel Remaining", "FUL:RM (V)", Volume, tUnder::Fuel, "Fuel left on board"},
    {kRadarStatusData, "Radar Status", "RSTAT", Special, tUnder::Radar, "Present setting of the radar"},
    {kRadarRangeData, "Radar Range", "RRNG", Distance, tUnder::Radar, "Present setting of the radar"},
    {kRadarGainData, "Radar Gain", "GAIN", Percent, tUnder::Radar, "Present setting of the radar"},
    {kRadarSeaClutterData, "Radar STC", "STC", Percent, tUnder::Radar, "Present setting of the radar"},
    {kRadarRainClutterData, "Radar FTC", "FTC", Percent, tUnder::Radar, "Present setting of the radar"},
    {kRadarInterferenceData, "Radar IR", "IR", Percent, tUnder::Radar, "Present setting of the radar"},
    {kEngineHoursData, "Hours Used", "HRS", Hours, tUnder::Network, "Hours of operation", Engine},
    {kEngineSettingData, "", "", Special, tUnder::Network, "", Engine},
    {kFullLimitData, "", "", Special, tUnder::Network, ""},
    {kEmptyLimitData, "", "", Special, tUnder::Network, ""},
    {kWindDirectionData, "Wind Direction", "WND:DIR", Angle, tUnder::Network, "Where the wind comes from"},
    {kAngleReferenceData, "Angle Reference", "ANG:REF", Special, tUnder::Network, "What the angle is measured from"},
    {kHumidityData, "Humidity", "HDY", Percent, tUnder::Network, "Humidity"},
    {kRudderData, "Rudder Angle", "RDR", Angle, tUnder::Network, "The rudder angle where positive values are starboard and negative values are port"},
    {kGearData, "Transmission Gear", "Gear", Special, tUnder::Network, "Forward, neutral or reverse", Engine},
};
// clang-format on
constexpr bool AreInOrder() {
  int type = 0;
  return std::ranges::all_of(kDataTypeTable, [&](auto& row) { return row.type == type++; });
}
static_assert(std::size(kDataTypeTable) == kDataTypes && AreInOrder(),
              "a row for each reading, in their order");

constexpr tDataTypeInfo kNoType = {kNoData, "---", "---", None, tUnder::Several, ""};

tDataCategory CategoryOfSpeed(int kind) {
  if (kind == kOverGround) return tUnder::Gps;
  if (kind == kThroughWater) return tUnder::Sonar;
  return kind >= kClosingSpeed && kind <= kMaximumSpeed ? tUnder::Navigation : tUnder::Network;
}

bool IsEnginePressure(const tDataIdent& item) {
  return item.datatype == kPressureData && item.datamodifier >= kBoostPressure &&
         item.datamodifier <= kFuelPressure;
}

bool IsEngineTemperature(const tDataIdent& item) {
  return item.datatype == kTemperatureData && item.datamodifier >= kEngineTemperature &&
         item.datamodifier <= kOilTemperature;
}

}  // namespace

const tDataTypeInfo& DataTypeInfo(int type) {
  return type >= 0 && type < kDataTypes ? kDataTypeTable[type] : kNoType;
}

tSubject SubjectOf(const tDataIdent& item) {
  if (IsEnginePressure(item) || IsEngineTemperature(item)) return Engine;
  if (item.datatype == kSpeedData && CategoryOfSpeed(item.datamodifier) <= tUnder::Navigation) {
    return Receiver;
  }
  return DataTypeInfo(item.datatype).subject;
}

tDataCategory CategoryOf(const tDataIdent& item) {
  switch (item.datatype) {
    case kSpeedData:
      return CategoryOfSpeed(item.datamodifier);
    case kTemperatureData:
      return tUnder::Temperature;
    case kPressureData:
      return tUnder::Internal;
    case kDepthData:
    case kWaterDistanceData:
      return tUnder::Sonar;
    default:
      return DataTypeInfo(item.datatype).category;
  }
}
