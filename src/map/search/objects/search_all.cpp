#include "map/search/objects/search_all.h"

#include <algorithm>

#include "core/text/translator.h"
#include "host/clock.h"
#include "map/database/map_database.h"
#include "map/database/poi_overlays.h"
#include "map/database/road_names.h"
#include "map/database/search/object_search.h"
#include "map/database/search/point_info.h"
#include "map/search/names/sorted_tables.h"
#include "map/search/objects/category_list.h"
#include "map/search/objects/nearest_places.h"

namespace {

using tRequest = tSearchSlot<tPlacesFound>::tRequest;

constexpr int kFirstReportMs = 250, kReportMs = 500;

tString Capitals(tString text) {
  text.ToUpper();
  return text;
}

/** The name that is asked for. */
struct tNamePattern {
  explicit tNamePattern(const tString& typed)
      : isWhole(typed.Find('*') <= 0), text(isWhole ? typed : typed.Mid(0, typed.Find('*') - 1)) {}
  tNamePattern(const tString& text, bool isWhole) : isWhole(isWhole), text(text) {}

  bool Matches(const tString& name) const { return MatchName(name, text, isWhole); }

  bool isWhole;
  tString text;
};

/** Entries of a list, without `end`. */
struct tRange {
  const tCategoryList* list;
  int first, end;
};

/** The maps' blocks are searched in growing rings, which is quick where there is much nearby; and
 *  their lists from end to end, which is quick where there is little at all. */
class tPlaceSearch {
 public:
  tPlaceSearch(const tPlacesQuery& query, int most, const tRequest& request)
      : query(query), request(request), centre(query.position), nearest(query.position, most) {
    if (query.byName) pattern.emplace(query.text);
  }

  void SearchEverywhere() {
    // Without a name the first rings that hold anything fill the list, however far off they are.
    constexpr double kFirstRingOnlyNm = 1;
    const double allRingsNm = pattern ? 868 : kWholeWorldNm;
    const int longList = pattern ? 1000 : 700;
    const std::vector<tCategoryList> lists = ListsOf(maps, query.group);
    std::vector<tRange> ranges;
    for (const tCategoryList& list : lists) {
      if (request.abort) return;
      ranges.push_back(pattern ? RangeOf(list, *pattern) : tRange{&list, 0, list.count});
    }
    if (pattern && IsCitiesName(query.group.name, query.group.qualifier)) AddTranslated(lists);
    if (IsSearchAll(query.group)) AddOverlayPoints();

    const bool isLong = std::ranges::any_of(
        ranges, [&](const tRange& range) { return range.end - range.first > longList; });
    const double searchedNm = SearchRings(isLong ? allRingsNm : kFirstRingOnlyNm, {});
    if (nearest.LimitNm() > searchedNm) AddRanges(ranges);
  }

  /** For names that have the text anywhere in them. Tells how far it has looked. */
  double SearchRings(double mostNm, const tString& part) {
    const tSearchGroup& group = query.group;
    const tString capitals = Capitals(part);
    tRingSearch search{.centre = centre, .mostNm = mostNm, .abort = &request.abort};
    if (!IsSearchAll(group)) search.category = group.name;
    if (group.matchQualifier) search.subcategory = group.qualifier;
    if (pattern) search.name = pattern->text, search.isWholeName = pattern->isWhole;
    search.isWanted = [&](const tMercatorPoint& at) { return nearest.IsNearEnough(at); };
    search.onResult = [&](const tRef<tAT5InfoRecord>& object) {
      if (part.IsEmpty() || Capitals(InOneLine(object->name)).FindString(capitals) >= 0)
        Add(object);
      return nearest.LimitNm();
    };
    return SearchAllRings(search);
  }

  const std::vector<tPlaceResult>& Places() const { return nearest.Places(); }

 private:
  tRange RangeOf(const tCategoryList& list, const tNamePattern& name) const {
    KernelSafePoint();
    const int first = LowerBound(list, name.text);
    const int length = name.isWhole ? tString::kMaxLength : name.text.Length();
    return {&list, first, Bisect(first, list.count, [&](int entry) {
              return list.map->order(list.At(entry), name.text, length) == 0;
            })};
  }

  /** An entry of each in turn, so that an early report has something of every map. */
  void AddRanges(std::vector<tRange> ranges) {
    while (!ranges.empty() && !request.abort) {
      std::erase_if(ranges, [&](tRange& range) { return !AddNext(range); });
    }
  }

  /** False at its end, and where it cannot be read any further. */
  bool AddNext(tRange& range) {
    KernelSafePoint();
    if (range.first >= range.end) return false;
    const int entry = range.first++;
    const std::optional<tMercatorPoint> position = range.list->PositionAt(entry);
    if (position && nearest.IsNearEnough(*position)) Add(range.list->Open(entry));
    return position.has_value();
  }

  /** The user may have typed a city as his language has it. */
  void AddTranslated(const std::vector<tCategoryList>& lists) {
    const std::shared_ptr<const tTranslations> rows = Translator().NamesByText();
    for (const tTranslation& row : *rows) {
      if (request.abort) return;
      if (!pattern->Matches(row.text)) continue;
      for (const tCategoryList& list : lists) AddRanges({RangeOf(list, {row.key, true})});
    }
  }

  void AddOverlayPoints() {
    for (const auto& block : MapDatabase().Overlays().points.Blocks()) {
      if (request.abort) return;
      for (std::size_t i = 0; i < block->Points().size(); ++i) {
        KernelSafePoint();
        const tMercatorPoint& at = block->Points()[i].position;
        if (!nearest.IsNearEnough(at)) continue;
        const tPoiRecord point = block->Record(i);
        if (pattern && !pattern->Matches(point.name)) continue;
        const auto info = MakeRef<tAT5PointInfo>();
        if (!info) return;
        info->name = point.name;
        info->position = at;
        info->symbol = point.symbol;
        info->elevation = static_cast<float>(point.elevationFeet);
        info->roadName = point.roadName;
        Add(info);
      }
    }
  }

  void Add(const tRef<tAT5InfoRecord>& object) {
    nearest.Add(object);
    const std::int64_t now = host::TheClock().Milliseconds();
    if (now < reportAtMs) return;
    reportAtMs = now + kReportMs;
    request.report({nearest.Places(), false});
  }

  const tPlacesQuery& query;
  const tRequest& request;
  const tMercatorPoint centre;
  std::optional<tNamePattern> pattern;
  tLoadedMaps maps;
  tNearestPlaces nearest;
  std::int64_t reportAtMs = host::TheClock().Milliseconds() + kFirstReportMs;
};

}  // namespace

std::optional<tPlacesFound> SearchAll(const tPlacesQuery& query, const tRequest& request) {
  constexpr int kMostNearby = 1000;
  constexpr double kNearbyNm = 26;
  const bool isNearby = !query.byName && !query.text.IsEmpty();
  if (!isNearby && query.most < 1) return tPlacesFound{{}, true};
  tPlaceSearch search(query, isNearby ? kMostNearby : query.most, request);
  isNearby ? void(search.SearchRings(kNearbyNm, query.text)) : search.SearchEverywhere();
  if (request.abort) return std::nullopt;
  return tPlacesFound{search.Places(), true};
}
