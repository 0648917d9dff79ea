#include "map/chart/chart_places.h"

#include <cmath>

namespace {

tLatLon PositionOf(chart::tPoint metres) {
  const chart::tLatLng degrees = chart::ToLatLng(metres).value_or(chart::tLatLng{});
  return tLatLon::Degrees(degrees.lat, degrees.lng);
}

}  // namespace

std::optional<chart::tPoint> ToChart(const tMercatorPoint& point) {
  const tLatLon position(point);
  const auto metres = chart::ToMetres(
      {position.lat / kRadiansPerDegree, chart::NormalLongitude(position.lon / kRadiansPerDegree)});
  return metres && chart::IsOnEarth(*metres) ? metres : std::nullopt;
}

tMercatorPoint FromChart(chart::tPoint metres) { return tMercatorPoint(PositionOf(metres)); }

double ChartRangeOf(const tViewTransform& view) {
  const double degrees =
      (tLatLon(view.farCorner).lat - tLatLon(view.origin).lat) / kRadiansPerDegree;
  return degrees * 60 * 256 / std::max<int>(view.screenSize.y, 1);
}

std::optional<chart::tViewport> ViewportOf(const tViewTransform& view, tSize picture) {
  constexpr int kProbe = 10000;
  const tMercatorPoint middle = view.ScreenToWorld({view.screenSize.x / 2, view.screenSize.y / 2});
  const auto centre = ToChart(middle), north = ToChart({middle.y + kProbe, middle.x}),
             south = ToChart({middle.y - kProbe, middle.x});
  if (!centre || !north || !south) return {};

  // Both projections count whole metres, and a metre may be ten pixels: what the chart's centre lies
  // beside the middle must not be lost.
  const tLatLon wanted(middle), got = PositionOf(*centre);
  const tMercatorPoint relative = view.ToRelative(middle), &pivot = view.rotationCentre;
  const double east =
      relative.x - pivot.x +
      std::remainder(got.lon - wanted.lon, 360 * kRadiansPerDegree) * kMercatorRadius;
  const double up =
      relative.y - pivot.y + (got.lat - wanted.lat) * kMercatorRadius / std::cos(wanted.lat);
  const double x = pivot.x + east * view.cosRotation - up * view.sinRotation;
  const double y = pivot.y + up * view.cosRotation + east * view.sinRotation;
  return chart::tViewport{
      .size = {picture.width, picture.height},
      .centre = *centre,
      .centreX = x * view.scaleX,
      .centreY = picture.height - 1 - (view.worldSize.height - y) * view.scaleY,
      .metresPerPixelX = double{chart::kPeriodX} / kMercatorPeriod / view.scaleX,
      .metresPerPixelY = (north->y - south->y) / (2.0 * kProbe) / view.scaleY,
      .rotation = static_cast<double>(view.rotation)};
}
