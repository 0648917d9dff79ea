#include "make_map/town/exit_order.h"

#include <charconv>
#include <tuple>

#include "make_map/shapes/plane.h"

namespace mapmaker {
namespace {

double Length(const tPath& path) {
  double length = 0;
  for (size_t i = 1; i < path.size(); ++i) length += Distance(path[i - 1], path[i]);
  return length;
}

/** A place beyond an end counts by how far it is from there. */
double Along(const tPath& road, tPoint at) {
  const tNearest foot = Nearest(road, at);
  const bool isBefore = foot.step == 0 && foot.share <= 0;
  const bool isBehind = foot.step + 2 == road.size() && foot.share >= 1;
  const double toStep = Length({road.begin(), road.begin() + foot.step + 1});
  return toStep + foot.share * Distance(road[foot.step], road[foot.step + 1]) +
         (isBehind - isBefore) * foot.distance;
}

/** "12B" is 12 and "B"; 0 without a number. */
std::pair<int, std::string> NumberAndLetter(const std::string& text) {
  int number = 0;
  const auto end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
  return {number, std::string(end, text.data() + text.size())};
}

tPath WayPast(const std::vector<tPlacedExit>& exits) {
  tPath way;
  for (const tPlacedExit& exit : exits) way.push_back(exit.exit->at);
  return way;
}

}  // namespace

bool PutInOrder(std::vector<tPlacedExit>& exits, const tPaths& highway) {
  // The longest way through; the other direction's road runs beside it.
  tPath road = std::ranges::max(Joined(highway, false), {}, Length);
  const bool runsEast = BoxOf(road).Width() >= BoxOf(road).Height();
  const auto axis = runsEast ? &tPoint::x : &tPoint::y;
  if (road.front().*axis > road.back().*axis) std::ranges::reverse(road);
  for (tPlacedExit& exit : exits) exit.along = Along(road, exit.exit->at);
  std::ranges::stable_sort(exits, {}, &tPlacedExit::along);

  // Numbers may begin anew on the way, and an extract may have the road in pieces.
  const auto number = [](const tPlacedExit& exit) { return NumberAndLetter(exit.exit->number); };
  std::vector<tPlacedExit> byNumber = exits;
  std::ranges::stable_sort(byNumber, {}, number);
  if (number(byNumber.front()).first == 0) return runsEast;
  const tPath way = WayPast(byNumber);
  if (way.front().*axis > way.back().*axis) std::ranges::reverse(byNumber);
  if (Length(way) < Length(WayPast(exits))) exits = std::move(byNumber);
  return runsEast;
}

int OrderAt(tPoint at, bool runsEast) {
  constexpr int kHalfWorldMetres = 20'040'000, kMetresPerStep = 620;
  return ((runsEast ? at.x : at.y) + kHalfWorldMetres) / kMetresPerStep;
}

void JoinSides(std::vector<tPlacedExit>& exits) {
  constexpr double kFarthestMetres = 2000;
  std::vector<tPlacedExit> joined;
  for (const tPlacedExit& next : exits) {
    const tTownExit& exit = *next.exit;
    const auto isSame = [&](const tPlacedExit& other) {
      return other.exit->number == exit.number &&
             (!exit.number.empty() || other.exit->leadsTo == exit.leadsTo) &&
             Distance(other.exit->at, exit.at) < kFarthestMetres * StretchAt(exit.at);
    };
    auto known = std::ranges::find_if(joined, isSame);
    if (known == joined.end()) known = joined.insert(known, next);
    if (known->exit->leadsTo.empty()) known->exit = next.exit;
    known->ramps.push_back(exit.at);
  }
  exits = std::move(joined);
}

}  // namespace mapmaker
