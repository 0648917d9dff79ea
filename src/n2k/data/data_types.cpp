#include "n2k/data/data_types.h"

#include <iterator>

namespace {

using enum tUnitClass;
using tUnder = tDataCategory;

/** In the order of tDataType. */
// clang-format off
constexpr tDataTypeInfo kDataTypeTable[] = {
    {"Altitude", "ALT", Altitude, tUnder::Gps, "Height above sea level"},
    {"Position", "Position", Special, tUnder::Gps, "Present position"},
    {"Position", "Position", Special, tUnder::Gps, "Present position"},
    {"Position", "Position", Special, tUnder::Gps, "Present position"},
    {"Position Error", "EPE", PositionError, tUnder::Gps, "Estimated error of the position"},
    {"Track", "TRK", Direction, tUnder::Gps, "Direction of travel over ground"},
    {"Bearing", "BRG", Direction, tUnder::Navigation, "Direction to the destination"},
    {"CDI Graphic", "CDI", Special, tUnder::Navigation, "Distance from the course line"},
    {"Course", "CRS", Direction, tUnder::Navigation, "Direction of the course line"},
    {"Off Course", "XTK", Distance, tUnder::Navigation, "Distance from the course line"},
    {"Destination", "DTN", Special, tUnder::Navigation, "Name of the destination"},
    {"Distance", "DST", Distance, tUnder::Navigation, "Distance to the destination"},
    {"Steer Arrow", "STR", Distance, tUnder::Navigation, "Direction to the destination"},
    {"Arrival Time", "ETA", TimeOfDay, tUnder::Route, "Arrival at the next waypoint"},
    {"Travel Time", "ETE", Duration, tUnder::Route, "Time to the next waypoint"},
    {"UTC Arrival", "U-ETA", TimeOfDay, tUnder::Route, "Arrival at the next waypoint"},
    {"Total Arrival", "T-ETA", TimeOfDay, tUnder::Route, "Arrival at the end of the route"},
    {"Total Travel", "T-ETE", Duration, tUnder::Route, "Time to the end of the route"},
    {"T-UTC Arrival", "T-UTC", TimeOfDay, tUnder::Route, "Arrival at the end of the route"},
    {"Total Distance", "T-DST", Distance, tUnder::Route, "Distance to the end of the route"},
    {"Odometer", "ODO", Distance, tUnder::Trip, "All the distance traveled"},
    {"Trip Distance", "TRP-D", Distance, tUnder::Trip, "Distance since the trip began"},
    {"Trip Time", "TRP-T", Duration, tUnder::Trip, "Time under way on this trip"},
    {"Date", "Date", Date, tUnder::Clock, "Local date and time"},
    {"Local Time", "Time", TimeOfDay, tUnder::Clock, "Local date and time"},
    {"UTC Time", "UTC", TimeOfDay, tUnder::Clock, "Coordinated universal time"},
    {"Hours Used", "HRS", Hours, tUnder::Clock, "Hours of operation"},
    {"Internal Temp.", "ITR:T", Temperature, tUnder::Internal, "Measured inside the unit"},
    {"Thermistor Resistance", "THR:RS", Voltage, tUnder::Internal, "Measured inside the unit"},
    {"Voltage", "VLT", Voltage, tUnder::Internal, "Supply voltage of the unit"},
    {"Speed", "S##speed", Speed, tUnder::Several, "Speed"},
    {"Temp", "T##temperature", Temperature, tUnder::Several, "Temperature"},
    {"Pressure", "P##pressure", Pressure, tUnder::Several, "Pressure"},
    {"Depth", "DPH", Depth, tUnder::Several, "Depth of the water"},
    {"Depth", "DPH", Depth, tUnder::Sonar, "Depth of the water"},
    {"Water Distance", "WTR:D", Distance, tUnder::Several, "Distance through the water"},
    {"Engine RPM", "RPM", Revolutions, tUnder::Network, "Engine revolutions per minute"},
    {"Engine Trim", "ENG:TM", Trim, tUnder::Network, "Tilt of the engine"},
    {"Alternator Voltage", "ALR:V", Voltage, tUnder::Network, "Charging voltage of the engine"},
    {"Fuel Rate", "Fuel Rate", FuelFlow, tUnder::Network, "Fuel used per hour"},
    {"Percent Engine Load", "ENG:LD", Percent, tUnder::Network, "Share of the engine's maximum"},
    {"Percent Engine Torque", "ENG:TQ", Percent, tUnder::Network, "Share of the engine's maximum"},
    {"Rated RPM", "RPM:R", Revolutions, tUnder::Network, "Highest rated engine speed"},
    {"Level", "L##level", Percent, tUnder::Network, "Level in the tank"},
    {"Capacity", "CP", Volume, tUnder::Network, "Size of the tank"},
    {"Fuel Used", "FSD", Volume, tUnder::Network, "Fuel used since filling up"},
    {"Fuel Used : Trip", "FSD:T", Volume, tUnder::Network, "Fuel used on this trip"},
    {"Fuel Used : Seasonal", "FSD:S", Volume, tUnder::Network, "Fuel used this season"},
    {"K-Value", "K-Value", Number, tUnder::Network, "Calibration of the flow sensor"},
    {"Voltage", "VLT", Voltage, tUnder::Network, "Measured at the battery"},
    {"Battery Current", "BAT:C", Current, tUnder::Network, "Measured at the battery"},
    {"Trim Tabs", "TTB", Trim, tUnder::Network, "Position of the trim tabs"},
    {"PORT Trim Tab", "TTB (P)", Trim, tUnder::Network, "Position of the trim tabs"},
    {"STBD Trim Tab", "TTB (S)", Trim, tUnder::Network, "Position of the trim tabs"},
    {"Heading", "HDG", Direction, tUnder::Network, "Direction of the bow"},
    {"Rate Of Turn", "ROT", Revolutions, tUnder::Network, "How fast the heading changes"},
    {"Vessel Yaw", "YAW", Angle, tUnder::Network, "Attitude of the vessel"},
    {"Vessel Pitch", "PCH", Angle, tUnder::Network, "Attitude of the vessel"},
    {"Vessel Roll", "ROL", Angle, tUnder::Network, "Attitude of the vessel"},
    {"Magnetic Variation", "MAG", Angle, tUnder::Network, "Angle from true to magnetic north"},
    {"Fuel Economy: WTR", "FUL:E", Economy, tUnder::Fuel, "Distance per unit of fuel"},
    {"Fuel Economy: GPS", "ECO:G", Economy, tUnder::Fuel, "Distance per unit of fuel"},
    {"Fuel Remaining", "FUL:RM", Volume, tUnder::Fuel, "Fuel left on board"},
    {"Fuel Range: WTR", "RNG:W", Distance, tUnder::Fuel, "How far the fuel will last"},
    {"Fuel Range: GPS", "RNG:G", Distance, tUnder::Fuel, "How far the fuel will last"},
    {"Vessel Fuel Used", "FSD (V)", Volume, tUnder::Fuel, "Fuel used since filling up"},
    {"Vessel Fuel Used : Trip", "FSD:T (V)", Volume, tUnder::Fuel, "Fuel used on this trip"},
    {"Vessel Fuel Used : Seasonal", "FSD:S (V)", Volume, tUnder::Fuel, "Fuel used this season"},
    {"Vessel Fuel Rate", "FUL:RT (V)", FuelFlow, tUnder::Fuel, "Fuel used per hour"},
    {"Vessel Economy: WTR", "ECO:W (V)", Economy, tUnder::Fuel, "Distance per unit of fuel"},
    {"Vessel Economy: GPS", "ECO:G (V)", Economy, tUnder::Fuel, "Distance per unit of fuel"},
    {"Vessel Fuel Remaining", "FUL:RM (V)", Volume, tUnder::Fuel, "Fuel left on board"},
    {"Radar Status", "RSTAT", Special, tUnder::Radar, "Present setting of the radar"},
    {"Radar Range", "RRNG", Distance, tUnder::Radar, "Present setting of the radar"},
    {"Radar Gain", "GAIN", Percent, tUnder::Radar, "Present setting of the radar"},
    {"Radar STC", "STC", Percent, tUnder::Radar, "Present setting of the radar"},
    {"Radar FTC", "FTC", Percent, tUnder::Radar, "Present setting of the radar"},
    {"Radar IR", "IR", Percent, tUnder::Radar, "Present setting of the radar"},
    {"Hours Used", "HRS", Hours, tUnder::Network, "Hours of operation"},
    {"", "", Special, tUnder::Network, ""},
    {"", "", Special, tUnder::Network, ""},
    {"", "", Special, tUnder::Network, ""},
    {"Wind Direction", "WND:DIR", Angle, tUnder::Network, "Where the wind comes from"},
    {"Angle Reference", "ANG:REF", Special, tUnder::Network, "What the angle is measured from"},
    {"Humidity", "HDY", Percent, tUnder::Network, "Humidity"},
    {"Rudder Angle", "RDR", Angle, tUnder::Network, "The rudder angle where positive values are starboard and negative values are port"},
    {"Transmission Gear", "Gear", Special, tUnder::Network, "Forward, neutral or reverse"},
};
// clang-format on
static_assert(std::size(kDataTypeTable) == kDataTypes);

constexpr tDataTypeInfo kNoType = {"---", "---", None, tUnder::Several, ""};

tDataCategory CategoryOfSpeed(int kind) {
  if (kind == kOverGround) return tUnder::Gps;
  if (kind == kThroughWater) return tUnder::Sonar;
  return kind >= kClosingSpeed && kind <= kMaximumSpeed ? tUnder::Navigation : tUnder::Network;
}

}  // namespace

const tDataTypeInfo& DataTypeInfo(int type) {
  return type >= 0 && type < kDataTypes ? kDataTypeTable[type] : kNoType;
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
