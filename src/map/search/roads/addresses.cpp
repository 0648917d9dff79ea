#include <algorithm>

#include "map/search/roads/house_stretches.h"
#include "map/search/roads/street_pieces.h"
#include "map/search/roads/street_search.h"

namespace {

constexpr int kFurthestMiss = 2000;

using tSide = tAddressRange::tSide;

/** Each is better than all of the grades before it, which go when the first one is found. */
enum class tGrade { NearElsewhere, Near, Exact };

bool HasHouses(const tSide& side) { return side.start != 0; }
bool Takes(const tSide& side, int number) {
  return HasHouses(side) && (!side.keepsParity || (side.start & 1) == (number & 1));
}
std::int64_t Lowest(const tSide& side) { return std::min(side.start, side.start + side.step); }
std::int64_t Highest(const tSide& side) { return std::max(side.start, side.start + side.step); }

class tAddressSearch {
 public:
  explicit tAddressSearch(const tAddressQuery& query) : query(query), filter(query.filter) {
    filter.ToUpper();
  }

  void Search(const tStreet& street, const tAT5RoadFeature& road) {
    const std::vector<tHouseStretch> stretches = HouseStretchesOf(road.vertices);
    if (stretches.empty()) return;
    const tRoad sides{street.KeyOf(road), street.PlaceOf(road, true), street.PlaceOf(road)};
    bool wasBefore = false;
    for (const tHouseStretch& stretch : stretches) {
      // The number at which two stretches join is one house.
      const bool isJoint = wasBefore && stretch.segments.size() == 1;
      wasBefore = !isJoint && AddExact(sides, stretch);
      if (grade != tGrade::Exact) AddNearest(sides, stretch);
    }
  }

  std::vector<tAddressResult> found;

 private:
  struct tRoad {
    tMapSearchKey key;
    tAT5Place left, right;
    const tAT5Place& Place(bool isLeft) const { return isLeft ? left : right; }
  };

  bool PassesFilter(tAT5Place place) const {
    place.city.ToUpper();
    place.county.ToUpper();
    const auto holds = [&](const tString& text) { return text.FindString(filter) >= 0; };
    return filter.IsEmpty() || holds(place.city) || holds(place.county) || holds(place.postalCode);
  }

  bool AddExact(const tRoad& road, const tHouseStretch& stretch) {
    const int number = query.houseNumber;
    bool isThere = false;
    for (const bool isLeft : {true, false}) {
      const tSide& side = stretch.Side(isLeft);
      if (!Takes(side, number) || number < Lowest(side) || number > Highest(side)) continue;
      if (!PassesFilter(road.Place(isLeft))) continue;
      Add(tGrade::Exact, road, stretch, isLeft, number);
      isThere = true;
    }
    return isThere;
  }

  void AddNearest(const tRoad& road, const tHouseStretch& stretch) {
    const int number = query.houseNumber;
    const bool isLeft = Takes(stretch.range.left, number) || !HasHouses(stretch.range.right);
    const tSide& side = stretch.Side(isLeft);
    const std::int64_t nearest = number < Lowest(side) ? Lowest(side) : Highest(side);
    if (!HasHouses(side) || std::abs(nearest - number) > kFurthestMiss) return;
    const bool passes = PassesFilter(road.left) || PassesFilter(road.right);
    Add(passes ? tGrade::Near : tGrade::NearElsewhere, road, stretch, isLeft, nearest);
  }

  void Add(tGrade itsGrade, const tRoad& road, const tHouseStretch& stretch, bool isLeft,
           std::int64_t number) {
    const tAT5Place& place = road.Place(isLeft);
    const tString& city = query.locality.city;
    if (itsGrade < grade || (!city.IsEmpty() && !IsCity(place, city))) return;
    if (itsGrade > std::exchange(grade, itsGrade)) found.clear();

    const auto [house, kerb] = stretch.SpotOf(number, isLeft);
    const auto miss = static_cast<int>(std::abs(number - query.houseNumber));
    const tAddressResult address{static_cast<int>(number), miss,  road.key, place,
                                 place.postalCode,         house, kerb};
    for (tAddressResult& other : found) {
      if (other.referencePoint == kerb && other.houseNumber == number) return;
      if (grade == tGrade::Exact || other.locality.city != place.city) continue;
      if (miss < other.matchValue) other = address;
      return;
    }
    found.push_back(address);
  }

  const tAddressQuery& query;
  tString filter;
  tGrade grade = tGrade::NearElsewhere;
};

}  // namespace

std::vector<tAddressResult> SearchHouseAddresses(const tAddressQuery& query,
                                                 const tAbortFlag& abort) {
  tLoadedMaps maps;
  std::vector<tStreet> streets = StreetsNamed(maps, query.street.name, true);
  if (const tString marked = MarkOrdinalSuffix(query.street.name); marked != query.street.name) {
    std::ranges::move(StreetsNamed(maps, marked, true), std::back_inserter(streets));
  }
  tAddressSearch search(query);
  for (tStreet& street : streets) {
    for (const tAT5NameReference& piece : street.pieces) {
      if (abort) return std::move(search.found);
      if (!street.LiesIn(piece, query.locality)) continue;
      if (const auto road = street.Read(piece)) search.Search(street, *road);
    }
  }
  return std::move(search.found);
}
