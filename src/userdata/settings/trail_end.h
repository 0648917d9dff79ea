#pragma once

#include <cmath>
#include <numbers>

#include "core/geo/lat_lon.h"
#include "core/settings_record.h"

/** Where the boat was seen last since the last point of the active trail: a straight run makes no
 *  points, and a power cut would cost all of it. */
struct tTrailEnd {
  bool isOpen = false;
  tLatLon position;

  void Fields(auto& record) { record.Bool(isOpen).Double(position.lat, position.lon); }
  void Mend() {
    isOpen = isOpen && std::abs(position.lat) <= std::numbers::pi / 2 &&
             std::abs(position.lon) <= std::numbers::pi;
  }
};
inline constexpr tSettingsRecord<tTrailEnd> kTrailEnd{.number = 140};
