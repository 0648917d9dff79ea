#include <array>
#include <cmath>
#include <mutex>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "graphics/map_colours.h"
#include "map/database/cursor_query.h"
#include "map/database/map_database.h"
#include "map/database/map_read_lock.h"
#include "map/database/render/block_transform.h"
#include "map/database/render/line_pen.h"
#include "map/database/render/shown_points.h"
#include "map/database/render/tiles.h"
#include "map/database/search/point_info.h"
#include "map/database/search/road_info.h"
#include "map/database/search/segment_distance.h"
#include "map/database/vector_charts.h"
#include "nav/gps/position_report.h"

namespace {

using tDefinition = tAT5FeatureDefinition;

/** Whole metres per pixel from which on nobody points at one house. */
constexpr int kTooFarForHouses = 100;

tString HeightText(double metres) {
  const tMeasure unit = kUnitSettings.Load().Altitude();
  return IntText(RoundToInt32(unit.Shown(metres * kFeetPerMetre))) + Tr(unit.name);
}

bool IsStation(const tRef<tAT5InfoRecord>& info) {
  return dynamic_cast<const tStationInfo*>(info.Get()) != nullptr;
}

/** The nearest contour on each side of the cursor, for the height between them. */
class tContoursAround {
 public:
  void Add(int sides, std::int64_t squaredDistance, float height) {
    auto& nearest = quadrants[sides];
    if (!nearest || squaredDistance < nearest->first) nearest = {squaredDistance, height};
  }
  /** Nothing when all lie on one side: there the ground may go on as it likes. */
  std::optional<double> Height() const {
    if (!(quadrants[0] && quadrants[3]) && !(quadrants[1] && quadrants[2])) return std::nullopt;
    double weights = 0, sum = 0;
    for (const auto& nearest : quadrants) {
      if (!nearest) continue;
      if (nearest->first == 0) return nearest->second;
      const double weight = 1 / std::sqrt(double(nearest->first));
      weights += weight;
      sum += weight * nearest->second;
    }
    return sum / weights;
  }

 private:
  std::array<std::optional<std::pair<std::int64_t, float>>, 4> quadrants;
};

/** Goes through what the view's picture shows, and measures on the screen as the user sees it: shifted
 *  and tilted. */
class tCursorSearch {
 public:
  tCursorSearch(const tCursorQuery& query, tMapViewSlot& slot);
  tCursorAnswer Run();

 private:
  bool GoesOn() const { return !query.abort || !*query.abort; }
  bool IsNearestPoint(const tMercatorPoint& position);
  tSharedHandle FindNearestRouteObject();
  void Search(const tViewRun& run, const tBlockTransform& transform);
  void SearchPoints(const tViewRun& run);
  void SearchRoads(const tViewRun& run, const tBlockTransform& transform);
  void SearchAreas(const tViewRun& run, const tBlockTransform& transform);
  void SearchTile(const tViewRun& run);
  bool IsOnWater();
  std::optional<tProbeDistance> DistanceTo(const tPathPiece& piece, int width) const;
  bool Encloses(const tAT5AreaFeature& area, const tAT5FillStyle&, const tBlockTransform&) const;

  const tCursorQuery& query;
  const tViewTransform& view;
  tMapViewSlot& slot;
  const float scale;
  const tMarkedObjects routeObjects;
  const tScreenPoint cursorPixel;
  tScreenPoint target;

  std::int64_t pointRadius2, lineRadius2;
  tRef<tAT5InfoRecord> point, road, area;
  int areaLayer = std::numeric_limits<int>::min();
  std::optional<double> height;
  std::int64_t contourRadius2 = std::numeric_limits<std::int64_t>::max();
  tContoursAround contours;
};

template <class tInfo>
tRef<tInfo> NewInfo(const tViewRun& run, tString name, const auto& style) {
  const tRef<tInfo> info = MakeRef<tInfo>();
  if (!info) return nullptr;
  info->name = std::move(name);
  info->category = run.definition->category;
  info->subcategory = run.definition->subcategory;
  info->style = style;
  return info;
}

tCursorSearch::tCursorSearch(const tCursorQuery& query, tMapViewSlot& slot)
    : query(query),
      view(query.view),
      slot(slot),
      scale(slot.GetDetailScale(view)),
      routeObjects(view),
      cursorPixel(view.WorldToScreen(query.cursor)),
      target(cursorPixel + query.offset),
      pointRadius2(query.pointRadius * query.pointRadius),
      lineRadius2(query.lineRadius * query.lineRadius) {
  view.FlatToPerspective(target);
}

tCursorAnswer tCursorSearch::Run() {
  tCursorAnswer answer;
  answer.object = FindNearestRouteObject();
  if (!answer.object) {
    for (const tMapSelection& map : slot.maps->selection) {
      const tBlockTransform transform(view, *map.section);
      slot.maps->ForEachRun(
          map, scale, [&](const tDefinition&) { return GoesOn(); },
          [&](const tViewRun& run) { Search(run, transform); });
    }
    if (const auto& best = point ? point : road ? road : area) answer.object = tSharedHandle(best);
    if (!height) height = contours.Height();
    if (height && !IsOnWater()) answer.height = HeightText(*height);
    slot.maps->reader.CloseFiles();
  }
  if (const tAT5InfoRecord* info = InfoOf(answer.object)) {
    answer.kind = info->kind;
    answer.name = info->name;
  }
  return answer;
}

/** Of two at one distance, the later. */
bool tCursorSearch::IsNearestPoint(const tMercatorPoint& position) {
  const auto distance2 = view.ScreenDistanceSquared(position, query.offset, target);
  if (!distance2 || *distance2 > pointRadius2) return false;
  pointRadius2 = *distance2;
  return true;
}

tSharedHandle tCursorSearch::FindNearestRouteObject() {
  tSharedHandle nearest;
  for (const tSharedHandle& object : routeObjects) {
    if (IsNearestPoint(InfoOf(object)->position)) nearest = object;
  }
  return nearest;
}

void tCursorSearch::Search(const tViewRun& run, const tBlockTransform& transform) {
  const tDefinition& definition = *run.definition;
  const bool isSearchable = definition.uses & tDefinition::kSearchable;
  if (const auto* pattern = definition.Template<tAT5RoadFeature>()) {
    if (pattern->Has(pattern->kScale) || (isSearchable && !point)) SearchRoads(run, transform);
  } else if (definition.type == tAT5FeatureType::Tile) {
    SearchTile(run);
  } else if (definition.type == tAT5FeatureType::Point && isSearchable) {
    SearchPoints(run);
  } else if (definition.type == tAT5FeatureType::Area && isSearchable && !point && !road) {
    SearchAreas(run, transform);
  }
}

void tCursorSearch::SearchPoints(const tViewRun& run) {
  const tAT5PointFeature& pattern = *run.definition->Template<tAT5PointFeature>();
  const auto* style = pattern.styles.ChooseBand(slot.GetDetailScale(view, true), kAnySubLevel);
  const bool areStations = pattern.Has(pattern.kTideStation | pattern.kCurrentStation);
  if (!style || (IsStation(point) && !areStations)) return;
  ForEachShownPoint(run, *style, view, routeObjects, [&](const tShownPoint& shown) {
    if (!IsNearestPoint(shown.position)) return;
    point =
        DescribePoint({run.library, run.feature, shown.feature, shown.filePosition, shown.vertex},
                      run.reader.FileOf(run.library), style);
    if (auto* station = dynamic_cast<tStationInfo*>(point.Get())) station->pixel = shown.pixel;
  });
}

std::optional<tProbeDistance> tCursorSearch::DistanceTo(const tPathPiece& piece, int width) const {
  tPlanePoint from{piece.from.x + query.offset.x, piece.from.y + query.offset.y};
  tPlanePoint to{piece.to.x + query.offset.x, piece.to.y + query.offset.y};
  if (view.perspective && !(view.ClipToScreenMargin(from, to) && view.FlatToPerspective(from) &&
                            view.FlatToPerspective(to))) {
    return std::nullopt;
  }
  return SegmentDistance(from, to, {target.x, target.y}, width);
}

void tCursorSearch::SearchRoads(const tViewRun& run, const tBlockTransform& transform) {
  tAT5RoadFeature feature = *run.definition->Template<tAT5RoadFeature>();
  const auto* style =
      run.definition->Template<tAT5RoadFeature>()->styles.ChooseBand(scale, kAnySubLevel);
  if (!style) return;
  const int width = tLinePen(*style, view).Width();
  run.ForEach(feature, [&](std::int32_t) {
    std::optional<int> vertex;
    transform.Trace(feature.vertices, *style, [&](const tPathPiece& piece) {
      const auto distance = piece.isDrawn ? DistanceTo(piece, width) : std::nullopt;
      if (!distance) return;
      if (feature.Has(feature.kHeight)) {
        if (!feature.HasHeightValue()) return;
        contours.Add(distance->sides, distance->squared, feature.height);
        if (distance->squared > std::min(lineRadius2, contourRadius2)) return;
        contourRadius2 = distance->squared;
        height = feature.height;
      } else if (distance->squared <= lineRadius2) {
        lineRadius2 = distance->squared;
        vertex = piece.vertex;
      }
    });
    if (vertex) {
      road = NewInfo<tAT5LineInfo>(
          run,
          NameRoadAt(run.library, run.reader.FileOf(run.library), feature, *vertex, query.cursor,
                     view.metresPerPixel < kTooFarForHouses),
          *style);
    }
    return GoesOn();
  });
}

/** By how often its rings pass above the cursor. */
bool tCursorSearch::Encloses(const tAT5AreaFeature& feature, const tAT5FillStyle& style,
                             const tBlockTransform& transform) const {
  const auto passesAbove = [&](tPlanePoint a, tPlanePoint b) {
    if ((a.x < cursorPixel.x) == (b.x < cursorPixel.x)) return false;
    return std::int64_t{cursorPixel.x - a.x} * (b.y - a.y) / (b.x - a.x) + a.y < cursorPixel.y;
  };
  bool isInside = false;
  for (const tAT5VertexBlock& ring : feature.Parts()) {
    std::optional<tPlanePoint> first;
    tPlanePoint last;
    bool isOdd = false;
    transform.Trace(ring, style.outline, [&](const tPathPiece& piece) {
      if (!first) first = piece.from;
      isOdd ^= passesAbove(piece.from, last = piece.to);
    });
    // A line that is not filled has an inside only when it is closed.
    if (first && (style.IsFilled() || last == *first))
      isInside ^= isOdd ^ passesAbove(last, *first);
  }
  return isInside;
}

void tCursorSearch::SearchAreas(const tViewRun& run, const tBlockTransform& transform) {
  const tAT5AreaFeature& pattern = *run.definition->Template<tAT5AreaFeature>();
  const tAT5FillStyle* style = pattern.styles.ChooseBand(scale, kAnySubLevel);
  if (!style || run.definition->layer < areaLayer) return;
  tAT5AreaFeature feature = pattern;
  run.ForEach(feature, [&](std::int32_t) {
    if (Encloses(feature, *style, transform)) {
      areaLayer = run.definition->layer;
      area = NewInfo<tAT5AreaInfo>(run, feature.name, *style);
    }
    return GoesOn();
  });
}

/** By the colour of the uppermost area that is filled there. */
bool tCursorSearch::IsOnWater() {
  int uppermost = std::numeric_limits<int>::min();
  bool isWater = false;
  for (const tMapSelection& map : slot.maps->selection) {
    const tBlockTransform transform(view, *map.section);
    const auto isAbove = [&](const tDefinition& definition) {
      return definition.type == tAT5FeatureType::Area && definition.layer >= uppermost && GoesOn();
    };
    slot.maps->ForEachRun(map, scale, isAbove, [&](const tViewRun& run) {
      tAT5AreaFeature feature = *run.definition->Template<tAT5AreaFeature>();
      const tAT5FillStyle* style =
          run.definition->Template<tAT5AreaFeature>()->styles.ChooseBand(scale, kAnySubLevel);
      if (!style || !style->IsFilled() || !run.block.Contains(query.cursor)) return;
      run.ForEach(feature, [&](std::int32_t) {
        if (!Encloses(feature, *style, transform)) return GoesOn();
        uppermost = run.definition->layer;
        isWater = style->colour == kMapWater || style->colour == kMapShallows;
        return false;
      });
    });
  }
  return isWater;
}

void tCursorSearch::SearchTile(const tViewRun& run) {
  const bool isOnScreen = cursorPixel.x >= 0 && cursorPixel.x < view.screenSize.x &&
                          cursorPixel.y >= 0 && cursorPixel.y < view.screenSize.y;
  if (!isOnScreen || !run.block.Contains(query.cursor) || !ShowsTiles(query.window)) return;
  if (ReadTile(run, false).kind != tAT5RasterTile::kHeights) return;
  const tAT5RasterTile tile = ReadTile(run, true);
  tViewTransform table = view;
  if (!table.buffer.Allocate(view.screenSize.x * view.screenSize.y)) return;
  std::int16_t& sample = table.buffer[cursorPixel.y * view.screenSize.x + cursorPixel.x] = -1;
  CopyHeightRaster(table, RasterOf(tile, run.block));
  if ((sample & tile.kNoData) != tile.kNoData)
    height = (sample & tile.kHeightBits) - tile.kSeaLevel;
}

}  // namespace

tCursorAnswer GetObjectInfoAtCursor(const tCursorQuery& query) {
  tMapViewSlot& slot = MapDatabase().Slot(query.window);
  const std::lock_guard lock(slot.mutex);
  const tMapReadGuard guard;
  if (slot.isPrepared && slot.showsCharts) return VectorCharts().ObjectAtCursor(query);
  return tCursorSearch(query, slot).Run();
}
