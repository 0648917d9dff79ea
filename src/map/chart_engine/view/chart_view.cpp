#include "map/chart_engine/view/chart_view.h"

#include <algorithm>
#include <cmath>

namespace chart {
namespace {

constexpr int kSquare = 256;
constexpr int kWholePixels = 512;

/** Along one axis, as parts of the map's extent. */
struct tStretch {
  double from, to;
  bool centred;
};

tStretch Place(double centre, int32_t units, int32_t screenPixels, int zoom, bool whole) {
  const int pixels =
      screenPixels == 0 || whole ? kWholePixels : (screenPixels + kSquare / 2) / kSquare * kSquare;
  const double size = std::ldexp(pixels, zoom - tMap::kNativeZoom);
  double wanted = centre * units - size / 2;
  if (size >= kSquare) wanted = std::ceil(wanted / kSquare - 0.5) * kSquare;
  const double from = whole ? 0 : std::clamp(wanted, 0.0, std::max(units - size, 0.0));
  return {from / units, std::min((from + size) / units, 1.0), !whole && from == wanted};
}

}  // namespace

tChartView::tChartView(const tMap& shown, int wantedZoom, tPoint centre, tPoint screen)
    : map(&shown), zoom(std::min(wantedZoom, shown.wholeZoom)) {
  const tBox& bounds = map->bounds;
  const auto width = static_cast<double>(bounds.Width());
  const auto height = static_cast<double>(bounds.Height());
  const double east = centre.x - bounds.low.x + (bounds.Wraps() && centre.x < 0 ? kPeriodX : 0);
  const bool whole = zoom == map->wholeZoom;
  const tStretch x = Place(east / width, map->size.x, screen.x, zoom, whole);
  const tStretch y = Place((centre.y - bounds.low.y) / height, map->size.y, screen.y, zoom, whole);
  const auto corner = [&](double alongX, double alongY) {
    return tPoint{FoldX(bounds.low.x + std::llround(alongX * width)),
                  bounds.low.y + static_cast<int32_t>(std::llround(alongY * height))};
  };
  box = {corner(x.from, y.from), corner(x.to, y.to)};
  centred = x.centred && y.centred;
}

bool tChartView::IsNear() const { return std::floor(Range() * 1000 + 0.5) <= 2000; }

tChartView::tGrid tChartView::Grid() const {
  constexpr double kSteps[] = {0.1, 0.1, 0.2, 0.5, 1,   2,    2,    5,    10,   20,
                               60,  60,  120, 300, 600, 1200, 1200, 2400, 2400, 2400};
  constexpr int kFirst = -3, kLast = 16;
  const double step =
      kSteps[std::clamp(static_cast<int>(std::log2(Range())), kFirst, kLast) - kFirst];
  const tLatLng middle =
      *ToLatLng({FoldX(box.low.x + box.Width() / 2), (box.low.y + box.high.y) / 2});
  const auto down = [&](double degrees) { return std::floor(degrees * 60 / step) * step; };
  return {step, down(middle.lat), down(middle.lng)};
}

}  // namespace chart
