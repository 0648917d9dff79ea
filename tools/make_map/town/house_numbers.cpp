#include "make_map/town/house_numbers.h"

#include <cmath>

#include "make_map/shapes/plane.h"
#include "make_map/writer/text.h"

namespace mapmaker {
namespace {

/** Both on the ground. A number is never placed farther from its house than a step is long. */
constexpr double kLongestStepMetres = 40;
constexpr double kFarthestHouseMetres = 300;
constexpr int kLongestRun = 255;

struct tBeside {
  double share;  // of the step
  int number;
};

tPath InShortSteps(const tPath& path) {
  tPath steps{path.front()};
  for (size_t i = 1; i < path.size(); ++i) {
    const double metres = Distance(path[i - 1], path[i]) / StretchAt(path[i]);
    const int parts = static_cast<int>(std::ceil(metres / kLongestStepMetres));
    for (int part = 1; part <= parts; ++part) {
      steps.push_back(Between(path[i - 1], path[i], double(part) / parts));
    }
  }
  return steps;
}

tHouseSide Side(const std::vector<tBeside>& houses) {
  if (houses.empty()) return {};
  const auto [low, high] = std::ranges::minmax(houses, {}, &tBeside::number);
  const bool mixed = std::ranges::any_of(
      houses, [parity = low.number % 2](const tBeside& h) { return h.number % 2 != parity; });
  return low.share <= high.share ? tHouseSide{low.number, high.number, mixed}
                                 : tHouseSide{high.number, low.number, mixed};
}

void Number(tRoadRecord& road, const std::vector<const tHouse*>& houses) {
  road.path = InShortSteps(road.path);
  std::vector<std::vector<tBeside>> left(road.path.size() - 1), right(left.size());
  for (const tHouse* house : houses) {
    const tNearest foot = Nearest(road.path, house->at);
    (foot.onTheLeft ? left : right)[foot.step].push_back({foot.share, house->number});
  }
  const auto isEmpty = [](const tHouseRun& run) { return run.left.first + run.right.first == 0; };
  for (size_t step = 0; step < left.size(); ++step) {
    const tHouseRun run{1, Side(left[step]), Side(right[step])};
    tHouseRun* last = road.houses.empty() ? nullptr : &road.houses.back();
    if (last && isEmpty(*last) && isEmpty(run) && last->steps < kLongestRun) {
      ++last->steps;
    } else {
      road.houses.push_back(run);
    }
  }
}

void NumberStreet(const std::vector<tRoadRecord*>& pieces,
                  const std::vector<const tHouse*>& houses) {
  std::vector<std::vector<const tHouse*>> beside(pieces.size());
  std::vector<double> nearestHouse(pieces.size(), std::numeric_limits<double>::infinity());
  for (const tHouse* house : houses) {
    size_t nearest = pieces.size();
    double least = kFarthestHouseMetres * StretchAt(house->at);
    for (size_t i = 0; i < pieces.size(); ++i) {
      const double distance = Nearest(pieces[i]->path, house->at).distance;
      if (distance < least) least = distance, nearest = i;
      if (distance < nearestHouse[i]) nearestHouse[i] = distance, pieces[i]->place = house->place;
    }
    if (nearest < pieces.size()) beside[nearest].push_back(house);
  }
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (!beside[i].empty()) Number(*pieces[i], beside[i]);
  }
}

}  // namespace

void NumberHouses(const std::vector<tRoadRecord*>& roads, const std::vector<tHouse>& houses) {
  std::map<std::u16string, std::vector<tRoadRecord*>> piecesOf;
  std::map<std::u16string, std::vector<const tHouse*>> housesOf;
  for (tRoadRecord* road : roads) piecesOf[SortKey(road->name)].push_back(road);
  for (const tHouse& house : houses) {
    if (!house.street.empty()) housesOf[SortKey(house.street)].push_back(&house);
  }
  for (const auto& [street, itsHouses] : housesOf) NumberStreet(piecesOf[street], itsHouses);
}

}  // namespace mapmaker
