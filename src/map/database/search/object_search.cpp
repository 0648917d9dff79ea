#include "map/database/search/object_search.h"

#include <cmath>

#include "map/database/at5/run_reader.h"
#include "map/database/atlas_catalogue.h"
#include "map/database/map_database.h"
#include "map/database/map_read_lock.h"
#include "map/database/road_names.h"
#include "map/database/search/point_info.h"
#include "map/database/search/search_box.h"

namespace {

using tDefinition = tAT5FeatureDefinition;
using tIsWanted = std::function<bool(const tMercatorRect&)>;

/** Calls visit(library, block, run) until it answers false. */
void WalkMaps(tAT5RunReader& reader, const tIsWanted& isWanted, auto isSearched, auto visit) {
  for (const tRef<tAT5Library>& library : MapDatabase().Catalogue().atlases) {
    if (!isWanted(library->place)) continue;
    for (const tAT5Section& section : library->sections) {
      if (!(section.flags & tAT5Section::kInUse) || !isSearched(*library, section)) continue;
      if (!isWanted(section.place)) continue;
      tAT5GridWalk walk(*library, reader.FileOf(*library));
      walk.isWanted = isWanted;
      walk.visit = [&](const tAT5Block& block) {
        return std::ranges::all_of(block.runs,
                                   [&](const tAT5Run& run) { return visit(*library, block, run); });
      };
      if (!walk.Walk(section)) return;
    }
  }
}

bool HasObjects(const tAT5Library&, const tAT5Section& section) {
  return section.kind == tAT5Section::kOther || section.isOverlay;
}

/** Calls take(tPointOfMap, position) for each vertex until it answers false. */
void ForEachPoint(tAT5RunReader& reader, const tAT5Library& library, const tAT5Run& run,
                  auto take) {
  const auto* pattern = run.definition->Template<tAT5PointFeature>();
  if (!pattern) return;
  tAT5PointFeature point = *pattern;
  reader.ForEach(library, run, point, [&](std::int32_t filePosition) {
    tMercatorPoint position;
    for (int i = 0; i < point.vertices.Count(); ++i) {
      KernelSafePoint();
      position = point.vertices.Advance(position, i);
      if (!take(tPointOfMap{library, run.feature, point, filePosition, i}, position)) return false;
    }
    return true;
  });
}

/** As the map has it, or as the user reads it. */
bool HasName(const tPointOfMap& found, const tString& text, bool isWhole) {
  const auto matches = [&](bool translated) {
    const tString name = BuildPointLabel(found.point, found.library.index, translated);
    return MatchName(InOneLine(name), text, isWhole);
  };
  return matches(false) || (found.point.isNameTranslated && matches(true));
}

/** Of any highway: several may share it. */
bool IsExitOfHighway(const tAT5PointFeature& point, const tString& text) {
  if (!point.Has(point.kExit)) return false;
  const tString ending = ExitPlaceName({}, ComposeExitLabel(point.exit));
  const int highway = text.Length() - ending.Length();
  return highway > 0 && text.Mid(highway, text.Length() - 1) == ending;
}

bool IsOfCategory(const tRingSearch& search, const tAT5Library& library, const tAT5Run& run) {
  const auto isSame = [&](const tString& a, const tString& b) {
    return a.ComparePrefix(b, tString::kMaxLength, library.version >= kModernMapVersion) == 0;
  };
  const tDefinition& definition = *run.definition;
  return definition.uses & tDefinition::kSearchable &&
         library.HasLayerFlag(run.feature, tAT5Library::kExists) &&
         (isSame(search.category, tAT5SearchCategory::kAll) ||
          isSame(search.category, definition.category)) &&
         (search.subcategory.IsEmpty() || isSame(search.subcategory, definition.subcategory));
}

/** Across the segment where the point lies beside it, else to its far end; along the axes only. */
std::int64_t RoughDistance(const tMercatorPoint& from, const tMercatorPoint& to,
                           const tMercatorPoint& point) {
  std::int64_t along = DifferenceX(from.x, to.x), across = DifferenceY(from.y, to.y);
  std::int64_t pointAlong = DifferenceX(from.x, point.x),
               pointAcross = DifferenceY(from.y, point.y);
  if (std::abs(across) >= std::abs(along))
    std::swap(along, across), std::swap(pointAlong, pointAcross);
  if (along != 0 && pointAlong >= std::min<std::int64_t>(along, 0) &&
      pointAlong <= std::max<std::int64_t>(along, 0)) {
    return std::abs(pointAcross - pointAlong * across / along);
  }
  return std::max({std::abs(pointAlong), std::abs(pointAlong - along), std::abs(pointAcross),
                   std::abs(pointAcross - across)});
}

std::int64_t RoughDistance(const tAT5VertexBlock& line, const tMercatorPoint& point) {
  std::int64_t least = std::numeric_limits<std::int64_t>::max();
  line.ForEachSegment([&](int, const tMercatorPoint& from, const tMercatorPoint& to) {
    least = std::min(least, RoughDistance(from, to, point));
  });
  return least;
}

}  // namespace

double SearchAllRings(const tRingSearch& search) {
  constexpr double kFirstRadiusNm = 2 * 1.6198704103721573;
  const tMapReadGuard guard;
  tAT5RunReader reader;
  double limitNm = kWholeWorldNm;
  const auto goesOn = [&] { return !search.abort || !*search.abort; };
  std::optional<tSearchBox> done;
  for (double radiusNm = kFirstRadiusNm;; radiusNm *= 2) {
    const tSearchBox box = tSearchBox::Around(search.centre, radiusNm);
    const auto isWanted = [&](const tMercatorRect& place) {
      return box.Meets(place) && !(done && done->Encloses(place));
    };
    WalkMaps(reader, isWanted, HasObjects, [&](auto& library, auto& block, const tAT5Run& run) {
      if ((done && done->Meets(block.place)) || !IsOfCategory(search, library, run)) return true;
      ForEachPoint(reader, library, run, [&](const tPointOfMap& found, const tMercatorPoint& at) {
        if (search.isWanted && !search.isWanted(at)) return true;
        if (search.name && !HasName(found, *search.name, search.isWholeName)) return true;
        if (const auto info = DescribePoint(found, reader.FileOf(library))) {
          limitNm = search.onResult(info);
        }
        return goesOn();
      });
      return goesOn();
    });
    if (!goesOn() || radiusNm >= std::min({limitNm, search.mostNm, kWholeWorldNm / 2})) {
      return radiusNm;
    }
    done = box;
  }
}

tSharedHandle SearchObjectAtPoint(const tMercatorPoint& position, const tString& name) {
  const tMapReadGuard guard;
  tAT5RunReader reader;
  const tString text = InOneLine(name);
  tRef<tAT5InfoRecord> info;
  const auto isWanted = [&](const tMercatorRect& place) { return place.Contains(position); };
  WalkMaps(reader, isWanted, HasObjects, [&](auto& library, auto&, const tAT5Run& run) {
    ForEachPoint(reader, library, run, [&](const tPointOfMap& found, const tMercatorPoint& at) {
      if (at == position && (HasName(found, text, true) || IsExitOfHighway(found.point, text))) {
        info = DescribePoint(found, reader.FileOf(library));
      }
      return !info;
    });
    return !info;
  });
  return info ? tSharedHandle(info) : tSharedHandle();
}

std::optional<tNearestLine> FindNearestLine(const tMercatorPoint& position, std::int32_t halfSide) {
  const tMapReadGuard guard;
  tAT5RunReader reader;
  tSearchBox box{position, halfSide};
  std::optional<tNearestLine> nearest;
  const auto hasLines = [](const tAT5Library& library, const tAT5Section& section) {
    return section.kind == tAT5Section::kLines && library.version >= 3 &&
           !(library.isBackgroundMap && MapDatabase().Catalogue().hasDetailedMaps);
  };
  const auto isWanted = [&](const tMercatorRect& place) { return box.Meets(place); };
  WalkMaps(reader, isWanted, hasLines, [&](auto& library, auto&, const tAT5Run& run) {
    const auto* pattern = run.definition->Template<tAT5RoadFeature>();
    if (!pattern || !(run.definition->uses & tDefinition::kSearchableLine)) return true;
    tAT5RoadFeature road = *pattern;
    road.skipsName = true;
    reader.ForEach(library, run, road, [&](std::int32_t) {
      const std::int64_t distance = RoughDistance(road.vertices, position);
      if (distance > box.halfSide) return true;
      box.halfSide = distance;
      nearest = {library.index, road.Has(road.kStreet) ? std::vector{road.street} : road.streets};
      return true;
    });
    return true;
  });
  return nearest;
}
