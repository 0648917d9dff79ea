#pragma once

#include <cstdint>
#include <optional>
#include <span>

/** Where things are on a chart. The charts have a Mercator projection of their own: a sphere with
 *  the equator of the International ellipsoid, on which latitudes are made geocentric. Its metres
 *  are not those of tMercatorPoint. */
namespace chart {

constexpr int32_t kPeriodX = 40076600;
constexpr int32_t kMaxX = kPeriodX / 2;
/** 80 degrees; itself no longer on the chart. */
constexpr int32_t kLimitY = 15433199;

/** East and north: chart metres, a map's units or pixels. */
struct tPoint {
  int32_t x = 0;
  int32_t y = 0;

  bool operator==(const tPoint&) const = default;
  tPoint operator+(tPoint other) const { return {x + other.x, y + other.y}; }
  tPoint operator-(tPoint other) const { return {x - other.x, y - other.y}; }
};

/** Degrees. */
struct tLatLng {
  double lat = 0;
  double lng = 0;
};

/** The edges belong to it. A box of metres crosses the 180th meridian when `high.x < low.x`. */
struct tBox {
  tPoint low;
  tPoint high;

  bool operator==(const tBox&) const = default;
  bool Wraps() const { return high.x < low.x; }
  int64_t Width() const { return int64_t{high.x} - low.x + (Wraps() ? kPeriodX : 0); }
  int64_t Height() const { return int64_t{high.y} - low.y; }

  bool Contains(tPoint p) const { return low.y <= p.y && p.y <= high.y && SpansX(p.x); }
  bool Meets(const tBox& other) const {
    return low.y <= other.high.y && other.low.y <= high.y &&
           (SpansX(other.low.x) || other.SpansX(low.x));
  }
  bool SpansX(int32_t x) const {
    return Wraps() ? low.x <= x || x <= high.x : low.x <= x && x <= high.x;
  }
};

/** Of at least one point. It never wraps. */
tBox BoxAround(std::span<const tPoint> points);

/** Into -kMaxX to kMaxX: a place, or the short way round between two. */
int32_t FoldX(int64_t x);

/** Nothing beyond 80 degrees of latitude or 180 of longitude. */
std::optional<tPoint> ToMetres(tLatLng position);
std::optional<tLatLng> ToLatLng(tPoint metres);
bool IsOnEarth(tPoint metres);

/** Half-way in degrees, the short way round. */
tLatLng Midpoint(tLatLng a, tLatLng b);
std::optional<tPoint> Midpoint(tPoint a, tPoint b);

/** Degrees clockwise from north, 0 to 360; 0 from a place to itself. */
double Bearing(tPoint from, tPoint to);
/** Nautical miles along the rhumb line. */
std::optional<double> RhumbDistance(tPoint from, tPoint to);
/** The nautical miles in a minute of longitude, for the nearest whole degree up to 80. */
double LongitudeScale(double latitude);

/** Into 0 to 360, and into -180 to 180. */
double NormalBearing(double degrees);
double NormalLongitude(double degrees);

}  // namespace chart
