#include "dialogs/setup/daylight_region.h"

#include <cmath>

#include "nav/gps/daylight_rules.h"

namespace {

/** Whole degrees; the edges belong to it. */
struct tRegion {
  int south, north, west, east;
  int selection;
};

/** The first one that holds a place counts. */
constexpr tRegion kRegions[] = {
    {59, 90, -59, -16, 14},    // Greenland
    {49, 90, -141, -51, 3},    // Canada
    {50, 59, -12, 2, 2},       // United Kingdom
    {40, 71, -9, 29, 1},       // European Union
    {19, 23, -85, -73, 9},     // Cuba
    {14, 26, -118, -86, 4},    // Mexico
    {-20, -15, 176, 180, 12},  // Fiji, on both sides of the date line
    {-20, -15, -180, -179, 12},
    {-52, -33, 163, 180, 20},                                    // New Zealand
    {-44, -40, 144, 149, 6},                                     // Tasmania
    {-45, -11, 110, 159, 5},                                     // Australia
    {16, 26, -164, -151, tTimeZoneSettings::kNoDaylightSaving},  // Hawaii
    {24, 72, -180, -64, 0},                                      // United States
};

int WholeDegrees(double radians) {
  return static_cast<int>(std::lround(radians * kDegreesPerRadian));
}

}  // namespace

tTimeZoneSettings DaylightSavingAt(const tLatLon& position, int year) {
  const int lat = WholeDegrees(position.lat);
  const int lon = WholeDegrees(position.lon);
  for (const tRegion& region : kRegions) {
    if (lat < region.south || lat > region.north || lon < region.west || lon > region.east) {
      continue;
    }
    if (region.selection == tTimeZoneSettings::kNoDaylightSaving) break;
    return {region.selection, DaylightRuleOf(region.selection, year)};
  }
  return {};
}
