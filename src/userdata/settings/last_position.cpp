#include "userdata/settings/last_position.h"

#include <cmath>
#include <numbers>

#include "kernel/host/device_model.h"

tLastPosition tLastPosition::First() {
  constexpr tLatLon kNewport = tLatLon::Degrees(41.48, -71.33);
  constexpr tLatLon kGothenburg = tLatLon::Degrees(57.68, 11.82);
  tLastPosition first;
  first.position = GetProductBrand() == tBrand::Nordhavet ? kGothenburg : kNewport;
  return first;
}

void tLastPosition::Mend() {
  const bool isPlace = std::abs(position.lat) <= std::numbers::pi / 2 &&
                       std::abs(position.lon) <= std::numbers::pi && std::isfinite(altitude) &&
                       std::isfinite(course);
  if (!isPlace) *this = First();
}
