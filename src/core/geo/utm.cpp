#include "core/geo/utm.h"

#include <cmath>

#include "core/geo/projection.h"
#include "core/geo/rounding.h"

namespace {

constexpr double kScale = 0.9996;
constexpr int32_t kFalseEasting = 500000;
constexpr int32_t kSouthernNorthing = 10000000;

/** Norway and Svalbard have zones of their own width. */
struct tWideZone {
  double south, north, west, east;
  int zone;
};
constexpr tWideZone kWideZones[] = {
    {56, 64, 0, 3, 31},  {56, 64, 3, 12, 32},  {72, 85, 0, 9, 31},
    {72, 85, 9, 21, 33}, {72, 85, 21, 33, 35}, {72, 85, 33, 42, 37},
};

/** Whole degrees, where the zones meet, come out of radians with some dust on them. */
double CleanDegrees(double radians) { return std::round(radians * kDegreesPerRadian * 1e9) / 1e9; }

/** 0 where the grid doesn't reach. */
int ZoneOf(const tLatLon& position) {
  const double lat = CleanDegrees(position.lat), lon = CleanDegrees(position.lon);
  if (!(lat >= -80 && lat <= 84 && std::abs(lon) <= 360)) return 0;
  for (const tWideZone& wide : kWideZones) {
    if (lat >= wide.south && lat < wide.north && lon >= wide.west && lon < wide.east) {
      return wide.zone;
    }
  }
  // 180 degrees east is 180 degrees west, where the first zone begins.
  return (static_cast<int>(std::floor(lon / 6)) + 90) % 60 + 1;
}

tLatLon ZoneOrigin(int zone) { return tLatLon::Degrees(0, zone * 6 - 183); }

}  // namespace

std::optional<tUtmCoordinate> UtmForward(const tEllipsoid& ellipsoid, const tLatLon& position) {
  const int zone = ZoneOf(position);
  if (zone == 0) return std::nullopt;
  const tPlaneMetres metres = TransverseMercatorForward(ellipsoid, ZoneOrigin(zone), position);
  const int32_t northing = RoundToInt32(metres.north * kScale);
  return tUtmCoordinate{RoundToInt32(metres.east * kScale) + kFalseEasting,
                        northing < 0 ? northing + kSouthernNorthing : northing,
                        static_cast<int16_t>(zone), northing >= 0};
}

tLatLon UtmInverse(const tEllipsoid& ellipsoid, const tUtmCoordinate& utm) {
  const double north = utm.northing - (utm.northern ? 0.0 : kSouthernNorthing);
  return TransverseMercatorInverse(ellipsoid, ZoneOrigin(utm.zone),
                                   {(utm.easting - kFalseEasting) / kScale, north / kScale});
}

bool IsInUtmZone(const tLatLon& position, int zone) {
  constexpr double kMetre = 1 / 6.3e6;
  const double across = kMetre / std::cos(position.lat);
  for (int up : {0, -1, 1}) {
    for (int right : {0, -1, 1}) {
      tLatLon near(position.lat + up * kMetre, position.lon + right * across);
      near.NormaliseLongitude();
      if (ZoneOf(near) == zone) return true;
    }
  }
  return false;
}
