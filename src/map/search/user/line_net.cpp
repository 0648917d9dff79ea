#include "map/search/user/line_net.h"

#include <algorithm>
#include <optional>
#include <queue>
#include <ranges>

#include "core/geo/rounding.h"
#include "core/geo/segment.h"
#include "core/kernel_lock.h"

namespace {

constexpr int kMostChanges = 50;

/** From one place to another. */
struct tWay {
  tWay(const tMercatorPoint& from, const tMercatorPoint& to)
      : east(DifferenceX(from.x, to.x)), north(DifferenceY(from.y, to.y)) {}
  double east, north;
};

double Dot(const tWay& a, const tWay& b) { return a.east * b.east + a.north * b.north; }
double Cross(const tWay& a, const tWay& b) { return a.east * b.north - a.north * b.east; }

/** How much of a line lies before a place that lies on it, from 0 to 1. */
std::optional<double> PartBefore(const tWay& place, const tWay& line, double width) {
  const double square = Dot(line, line), part = Dot(place, line) / square;
  const double off = Cross(place, line);
  if (!(part >= 0 && part <= 1 && off * off <= square * width * width)) return std::nullopt;
  return part;
}

struct tCrossing {
  tMercatorPoint point;
  /** How much of each line lies before it, from 0 to 1. */
  double part, otherPart;
};

/** Of the line from `a` to `b` with that from `c` to `d`. Who sails back by the way that she has come
 *  crosses it nowhere: her lines lie on one another until one of them ends. */
std::optional<tCrossing> Crossing(const tMercatorPoint& a, const tMercatorPoint& b,
                                  const tMercatorPoint& c, const tMercatorPoint& d, double width) {
  const tWay line(a, b), other(c, d), between(a, c);
  if (const auto part = PartBefore({c, b}, other, width)) return tCrossing{b, 1, *part};
  if (const auto part = PartBefore(between, line, width)) return tCrossing{c, *part, 0};
  const double turn = Cross(line, other);
  const double part = Cross(between, other) / turn, otherPart = Cross(between, line) / turn;
  if (!(part >= 0 && part <= 1 && otherPart >= 0 && otherPart <= 1)) return std::nullopt;
  const tMercatorPoint point(RoundToInt32(a.y + line.north * part),
                             tMercatorPoint::Wrapped(RoundToInt32(a.x + line.east * part)));
  return tCrossing{point, part, otherPart};
}

}  // namespace

tLineNet::tLineNet(const std::vector<tMercatorPoint>& points, const std::vector<tLine>& lines,
                   double width) {
  for (const tMercatorPoint& point : points) places.push_back({point, {}});
  struct tOnLine {
    double part;
    int place;
  };
  std::vector<std::vector<tOnLine>> along;
  for (const tLine& line : lines) {
    KernelSafePoint();
    std::vector<tOnLine> here{{0, line.from}, {1, line.to}};
    for (auto i = along.size(); i-- > 0 && here.size() < 2 + kMostChanges;) {
      const auto crossing = Crossing(points[line.from], points[line.to], points[lines[i].from],
                                     points[lines[i].to], width);
      if (!crossing) continue;
      here.push_back({crossing->part, static_cast<int>(places.size())});
      along[i].push_back({crossing->otherPart, static_cast<int>(places.size())});
      places.push_back({crossing->point, {}});
    }
    along.push_back(std::move(here));
  }
  for (std::size_t i = 0; i < lines.size(); ++i) {
    KernelSafePoint();
    std::ranges::sort(along[i], {}, &tOnLine::part);
    for (std::size_t n = 1; n < along[i].size(); ++n)
      Join(along[i][n - 1].place, along[i][n].place, lines[i].price);
  }
}

void tLineNet::JoinNearby(const std::vector<int>& points, double distance) {
  for (std::size_t i = 0; i < points.size(); ++i) {
    KernelSafePoint();
    const auto isNear = [&](int other) {
      return MapDistance(places[points[i]].point, places[other].point) <= distance;
    };
    for (const int other : points | std::views::take(i) | std::views::reverse |
                               std::views::filter(isNear) | std::views::take(kMostChanges))
      Join(points[i], other, 1);
  }
}

void tLineNet::Join(int a, int b, double price) {
  price *= MapDistance(places[a].point, places[b].point);
  places[a].steps.push_back({b, price});
  places[b].steps.push_back({a, price});
}

std::vector<tMercatorPoint> tLineNet::CheapestWay(const std::vector<int>& from, int to) const {
  struct tReached {
    double price;
    int place, before;
    bool operator<(const tReached& other) const { return price > other.price; }
  };
  std::priority_queue<tReached> reached;
  for (const int place : from) reached.push({0, place, place});
  std::vector<int> before(places.size(), -1);
  while (!reached.empty() && before[to] < 0) {
    KernelSafePoint();
    const tReached here = reached.top();
    reached.pop();
    if (before[here.place] >= 0) continue;
    before[here.place] = here.before;
    for (const tStep& step : places[here.place].steps)
      if (before[step.to] < 0) reached.push({here.price + step.price, step.to, here.place});
  }
  if (before[to] < 0) return {};
  std::vector<tMercatorPoint> way{places[to].point};
  for (int place = to; before[place] != place;) {
    place = before[place];
    way.push_back(places[place].point);
  }
  std::ranges::reverse(way);
  return way;
}
