#pragma once

#include "userdata/data_type.h"

/** What a reading measures, which decides its unit and how it is written. */
enum class tUnitClass {
  Distance = 0,
  PositionError = 1,
  Altitude = 2,
  Direction = 4,
  Pressure = 5,
  Speed = 6,
  Temperature = 7,
  Voltage = 8,
  Depth = 9,
  Volume = 10,
  FuelFlow = 11,
  Revolutions = 12,
  Current = 13,
  Economy = 14,
  Angle = 15,
  TimeOfDay = 17,
  Duration = 18,
  Date = 19,
  Hours = 20,
  Percent = 21,
  Trim = 22,
  Number = 23,
  Special = 24,  // a text or a drawing of its own
  None = 25,
};

/** The headings under which the user finds readings. Those of the way and the route are blank without a
 *  destination. */
enum class tDataCategory {
  Gps = 0,
  Navigation = 1,
  Route = 2,
  Trip = 3,
  Clock = 4,
  Sonar = 5,
  Temperature = 6,
  Internal = 7,
  Network = 8,
  Fuel = 9,
  Radar = 10,
  Several = 12,  // depends on modifier and source; also of no reading at all
};

/** What a reading belongs to. Without a GPS receiver there is none of the second. */
enum class tSubject { Boat, Receiver, Engine, Tank };

/** The texts are English and go through Tr(). */
struct tDataTypeInfo {
  tDataType type;
  const char* name;
  const char* abbreviation;
  tUnitClass unitClass;
  tDataCategory category;
  const char* description;
  tSubject subject = tSubject::Boat;
};

/** Any number will do: what is no type is called "---". */
const tDataTypeInfo& DataTypeInfo(int type);
inline tUnitClass GetUnitClass(int type) { return DataTypeInfo(type).unitClass; }

/** Pressures and temperatures are the boat's or an engine's, speeds the boat's or the receiver's. */
tSubject SubjectOf(const tDataIdent& item);

/** The category of a reading that does not come from the network. */
tDataCategory CategoryOf(const tDataIdent& item);
