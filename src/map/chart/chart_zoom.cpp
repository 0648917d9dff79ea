#include "map/chart/chart_zoom.h"

#include <cmath>

#include "core/geo/rounding.h"
#include "map/chart/chart_places.h"
#include "map/chart_engine/view/fit_view.h"

std::optional<double> tChartZoom::Step(const chart::tChartFile& file, tChartZoomQuery query) {
  if (query.step == tChartZoomQuery::In) {
    const auto closer = Try(file, query);
    if (closer && *closer >= query.minimum) return closer;
    query.step = tChartZoomQuery::Keep;
  }
  if (query.step == tChartZoomQuery::Keep) {
    if (const auto same = Try(file, query)) return same;
    query.step = tChartZoomQuery::Out;
  }
  return Try(file, query);
}

std::optional<double> tChartZoom::Try(const chart::tChartFile& file, const tChartZoomQuery& query) {
  // Ranges are measured over 1024 pixels, which is four times their 256.
  constexpr double kRadiansInRange = 4 * kRadiansPerDegree / 60;
  constexpr int kHalf = 512, kSteps = 1023;
  const auto centre = ToChart(query.centre);
  if (!centre || !(query.metresPerPixel * kHalf < kMercatorPeriod)) return {};
  const auto latitude = [&](int side) {
    const int north = side * RoundToInt32(query.metresPerPixel * kHalf);
    return tLatLon(tMercatorPoint(query.centre.y + north, query.centre.x)).lat;
  };

  chart::tFitWish wish{.range = (latitude(1) - latitude(-1)) / kRadiansInRange,
                       .zoomNow = lastZoom};
  if (query.step != tChartZoomQuery::Keep) {
    const bool in = query.step == tChartZoomQuery::In;
    wish.range *= in ? 0.5 : 2;
    wish.policy = in ? chart::tFitPolicy::ZoomIn : chart::tFitPolicy::ZoomOut;
  }
  wish.range = std::max(wish.range, chart::ClosestRange(file.Format()));
  const auto view = chart::FitView(file, wish, *centre);
  if (!view) return {};
  lastZoom = view->Zoom();

  // A map's ranges are true at its middle, and its scale is the same all over.
  const chart::tBox& bounds = view->Map().bounds;
  const double middle = tLatLon(FromChart({0, (bounds.low.y + bounds.high.y) / 2})).lat;
  return view->Range() * kRadiansInRange * kMercatorRadius / std::cos(middle) / kSteps;
}
