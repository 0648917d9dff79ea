#pragma once

#include "core/geo/lat_lon.h"
#include "core/settings_record.h"

/** Where the unit was when it last knew: the map opens there, and the receiver begins its search.
 */
struct tLastPosition {
  tLatLon position;
  double altitude = 0;  // feet
  double course = 0;    // radians

  /** Where units of this model are sold. */
  static tLastPosition First();

  void Fields(auto& record) { record.Double(position.lat, position.lon, altitude, course); }
  void Mend();
};
inline constexpr tSettingsRecord<tLastPosition> kLastPosition{.number = 25,
                                                              .defaults = tLastPosition::First};
