#include <algorithm>
#include <cmath>

#include "map/search/roads/street_pieces.h"
#include "map/search/roads/street_search.h"
#include "map/search/same_place.h"

namespace {

struct tSegment {
  tMercatorPoint from, to;
};

/** A piece of a street, read once for all that it may cross. */
struct tLine {
  tMapSearchKey key;
  tAT5Place place;
  std::vector<tSegment> segments;
  tMercatorRect bounds;
};

tLine LineOf(const tStreet& street, const tAT5RoadFeature& road) {
  const tMercatorPoint start = road.vertices.Start();
  tLine line{street.KeyOf(road), street.PlaceOf(road), {}, {start.y, start.x, start.y, start.x}};
  road.vertices.ForEachSegment([&](int, const tMercatorPoint& from, const tMercatorPoint& to) {
    line.segments.push_back({from, to});
    const auto& [y0, x0, y1, x1] = line.bounds;
    line.bounds = {std::min({y0, from.y, to.y}), std::min({x0, from.x, to.x}),
                   std::max({y1, from.y, to.y}), std::max({x1, from.x, to.x})};
  });
  return line;
}

/** The first street counts as a whole when a piece of it lies in the locality, the second piece by
 *  piece: so a crossing is found on the border of a town too. */
std::vector<tLine> LinesOf(tLoadedMaps& maps, const tString& name, const tLocality& locality,
                           bool asAWhole, const tAbortFlag& abort) {
  std::vector<tLine> lines;
  for (tStreet& street : StreetsNamed(maps, name)) {
    const auto liesThere = [&](const auto& piece) { return street.LiesIn(piece, locality); };
    const bool takesAll = asAWhole && std::ranges::any_of(street.pieces, liesThere);
    for (const tAT5NameReference& piece : street.pieces) {
      if (abort) return {};
      if (!takesAll && !liesThere(piece)) continue;
      if (const auto road = street.Read(piece)) lines.push_back(LineOf(street, *road));
    }
  }
  return lines;
}

/** Decided in whole numbers, the ends included, so that streets which share a node always meet. */
std::optional<tMercatorPoint> Crossing(const tSegment& a, const tSegment& b) {
  struct tVector {
    tVector(const tMercatorPoint& from, const tMercatorPoint& to)
        : y(DifferenceY(from.y, to.y)), x(DifferenceX(from.x, to.x)) {}
    std::int64_t Cross(const tVector& other) const { return x * other.y - y * other.x; }
    std::int64_t y, x;
  };
  const tVector alongA(a.from, a.to), alongB(b.from, b.to), between(a.from, b.from);
  const std::int64_t whole = alongA.Cross(alongB);
  const std::int64_t ofA = between.Cross(alongB), ofB = between.Cross(alongA);
  const auto isWithin = [&](std::int64_t part) {
    return whole > 0 ? part >= 0 && part <= whole : part <= 0 && part >= whole;
  };
  if (whole == 0 || !isWithin(ofA) || !isWithin(ofB)) return std::nullopt;
  const double share = static_cast<double>(ofA) / static_cast<double>(whole);
  const auto moved = [&](std::int64_t from, std::int64_t by) {
    return static_cast<std::int32_t>(from + std::llround(share * static_cast<double>(by)));
  };
  return tMercatorPoint(moved(a.from.y, alongA.y),
                        tMercatorPoint::Wrapped(moved(a.from.x, alongA.x)));
}

/** A text that is empty on either side fits. */
bool IsInArea(const tLoadedMaps& maps, const tAT5Place& place, const tSearchArea& area) {
  const auto fits = [&](tString tLocality::*text) {
    const tString &is = place.*text, &wanted = area.locality.*text;
    return is.IsEmpty() || wanted.IsEmpty() || maps.Order(is, wanted) == 0;
  };
  return (area.anyLocality ||
          (fits(&tLocality::city) && fits(&tLocality::country) && fits(&tLocality::state))) &&
         (area.anyPostalCode || place.postalCode == area.postalCode);
}

void AddCrossings(std::vector<tIntersectionResult>& found, const tLine& a, const tLine& b) {
  for (const tSegment& ofA : a.segments) {
    KernelSafePoint();
    for (const tSegment& ofB : b.segments) {
      const std::optional<tMercatorPoint> at = Crossing(ofA, ofB);
      const auto isThere = [&](const auto& known) { return IsSamePlace(known.position, *at); };
      if (!at || std::ranges::any_of(found, isThere)) continue;
      found.push_back({a.key, b.key, a.place, a.place.postalCode, *at});
    }
  }
}

}  // namespace

std::vector<tIntersectionResult> SearchIntersections(const tString& first, const tString& second,
                                                     const tSearchArea& area,
                                                     const tAbortFlag& abort) {
  tLoadedMaps maps;
  const tLocality locality = area.anyLocality ? tLocality() : area.locality;
  const std::vector<tLine> others = LinesOf(maps, second, locality, false, abort);
  std::vector<tIntersectionResult> found;
  for (const tLine& line : LinesOf(maps, first, locality, true, abort)) {
    KernelSafePoint();
    if (abort) break;
    if (!IsInArea(maps, line.place, area)) continue;
    for (const tLine& other : others) {
      if (line.bounds.Touches(other.bounds)) AddCrossings(found, line, other);
    }
  }
  return found;
}
