#include "map/chart_engine/view/fit_view.h"

#include <cmath>
#include <tuple>

namespace chart {
namespace {

using tMatch = tMapChoice::tMatch;

/** How a map could serve, and how well among those that serve in the same way: less is better. */
struct tOffer {
  tMapChoice choice;
  double rank;
};

std::optional<tOffer> OfferOf(const tMap& map, double range, tFitPolicy policy, int zoomNow) {
  const int zoom = map.ZoomForRange(range);
  const double native = map.RangeAt(tMap::kNativeZoom);
  if (tMap::kNativeZoom <= zoom && zoom <= map.HighestZoom())
    return tOffer{{&map, map.RangeAt(zoom), tMatch::Own}, double(zoom)};
  if (policy == tFitPolicy::ZoomIn && range > map.wholeRange && map.wholeZoom == map.HighestZoom())
    return tOffer{{&map, map.wholeRange, tMatch::Other}, -map.wholeRange};
  if (policy == tFitPolicy::ZoomOut && range < native && zoomNow >= tMap::kNativeZoom - 1 &&
      map.HighestZoom() >= tMap::kNativeZoom)
    return tOffer{{&map, native, tMatch::Other}, native};
  if (zoom < tMap::kNativeZoom) return tOffer{{&map, native, tMatch::TooClose}, double(-zoom)};
  return {};
}

double RangeToShow(const tMapChoice& choice, double wanted, const tFitWish& wish) {
  if (choice.match != tMatch::TooClose || wish.closer == tFitWish::tCloser::Refuse)
    return choice.range;
  const int most = std::max(wish.screenSize.x / 256, 1);
  const bool limited = wish.closer == tFitWish::tCloser::MagnifyWithinScreen;
  return limited && std::round(choice.range / wanted) > most ? choice.range / most : wanted;
}

}  // namespace

std::optional<tMapChoice> ChooseMap(std::span<const tMap> maps, std::span<const tPoint> places,
                                    double range, tFitPolicy policy, int zoomNow) {
  std::optional<tMapChoice> best;
  std::tuple<tMatch, double, double> bestOrder;
  for (const tMap& map : maps) {
    if (!std::ranges::all_of(places, [&](tPoint p) { return map.bounds.Contains(p); })) continue;
    const auto offer = OfferOf(map, range, policy, zoomNow);
    if (!offer) continue;
    double room = INFINITY;
    for (const tPoint place : places) room = std::min(room, map.BoundaryDistance(place));
    const std::tuple order(offer->choice.match, offer->rank, -room);
    if (best && order >= bestOrder) continue;
    best = offer->choice;
    bestOrder = order;
  }
  return best;
}

double ClosestRange(tFormat format) { return format == tFormat::Nv2 ? 1.0 / 64 : 1.0 / 8; }

std::optional<tChartView> FitView(const tChartFile& file, const tFitWish& wish,
                                  std::span<const tPoint> places) {
  constexpr double kWidestNv2Range = 300, kRoundTheWorld = 21600;
  if (places.empty() || !(wish.range >= ClosestRange(file.Format()))) return {};
  const tBox box = BoxAround(places);
  const tPoint corners[] = {box.low, box.high};
  const auto centre = box.low == box.high ? box.low : Midpoint(box.low, box.high);
  if (!centre) return {};

  const double widest = file.Format() == tFormat::Nv2 ? kWidestNv2Range : kRoundTheWorld;
  tFitPolicy policy = wish.policy;
  for (double range = wish.range; range <= widest; policy = tFitPolicy::ZoomOut) {
    const auto choose = [&](std::span<const tPoint> some) {
      return ChooseMap(file.Maps(), some, range, policy, wish.zoomNow);
    };
    const auto choice = choose(corners);
    if (!choice) return {};
    const auto suits = [&](const tPoint& corner) {
      const auto alone = choose({&corner, 1});
      return alone && alone->map == choice->map && alone->range == choice->range;
    };
    if (suits(box.low) || suits(box.high)) {
      const int zoom = std::max(choice->map->ZoomForRange(RangeToShow(*choice, range, wish)), 0);
      const tChartView view(*choice->map, zoom, *centre, wish.screenSize);
      if (view.Box().Contains(box.low) && view.Box().Contains(box.high)) return view;
    }
    range = 2 * std::max(range, choice->range);
  }
  return {};
}

}  // namespace chart
