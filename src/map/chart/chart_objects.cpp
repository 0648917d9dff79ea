#include "map/chart/chart_objects.h"

#include "map/chart/station_now.h"
#include "map/database/map_draw_job.h"

namespace {

using chart::tObjectKind;

constexpr int kPortIcon = 0;
/** A port's icon stands beside its place, to leave the chart there free. */
constexpr int kPortShift = 12;
/** Half of the largest symbol, a tide's gauge. */
constexpr int kSymbolReach = 52;

struct tShownObject : chart::tChartObject {
  tScreenPoint pixel;
};

std::vector<tShownObject> ObjectsIn(const tOpenChart& chart, const tChartWindow& window,
                                    const tViewTransform& view) {
  using tStations = chart::tObjectTables::tStations;
  std::vector<tShownObject> shown;
  const chart::tObjectTables* tables = chart.File()->Tables();
  if (!tables || !(window.showsPorts || window.showsStations)) return shown;
  for (const chart::tChartObject& object :
       tables->ObjectsIn(window.maps.back().VisibleMetres(kSymbolReach))) {
    const tScreenPoint pixel = view.WorldToScreen(FromChart(object.symbolPlace));
    if (object.kind == tObjectKind::Port) {
      if (window.showsPorts)
        shown.push_back({object, {pixel.x + kPortShift, pixel.y - kPortShift}});
    } else if (object.kind != tObjectKind::Other && window.showsStations) {
      const bool isTide = object.kind == tObjectKind::TideStation;
      if (tables->FindStation(object.number, isTide ? tStations::Tides : tStations::Currents))
        shown.push_back({object, pixel});
    }
  }
  return shown;
}

tRef<tChartObjectInfo> NewInfo(const tOpenChart& chart, const tShownObject& object) {
  if (object.kind == tObjectKind::Port) {
    const auto port = MakeRef<tChartSymbolInfo>(tMapObjectKind::ChartPort);
    if (!port) return {};
    port->iconSet = kMapIconSet;
    port->icon = kPortIcon;
    return port;
  }
  if (object.kind == tObjectKind::TideStation) {
    const auto gauge = TideNow(chart, object.number);
    const auto station = MakeRef<tTideStationInfo>();
    if (!gauge || !station) return {};
    station->gauge = *gauge;
    return station;
  }
  const auto arrow = CurrentNow(chart, object.number);
  const auto station = MakeRef<tCurrentStationInfo>();
  if (!arrow || !station) return {};
  station->arrow = *arrow;
  return station;
}

}  // namespace

int DistanceSquared(tScreenPoint a, tScreenPoint b) {
  const std::int64_t x = a.x - b.x, y = a.y - b.y;
  return static_cast<int>(std::min<std::int64_t>(x * x + y * y, INT32_MAX));
}

void DrawChartObjects(const tOpenChart& chart, const tChartWindow& window, tMapDrawJob& job) {
  for (const tShownObject& object : ObjectsIn(chart, window, job.view)) {
    if (job.isCancelled) return;
    const bool isTide = object.kind == tObjectKind::TideStation;
    if (object.kind == tObjectKind::Port || !window.showsPredictions) {
      tLabelQueueEntry icon;
      icon.pixel = object.pixel;
      icon.iconSet = kMapIconSet;
      icon.symbol = object.kind == tObjectKind::Port ? kPortIcon
                    : isTide                         ? kTideStationIcon
                                                     : kCurrentStationIcon;
      job.Place(icon);
    } else if (!(isTide ? IsInSymbolMargin : IsInLabelMargin)(job.view, object.pixel)) {
      continue;  // not worth a prediction
    } else if (isTide) {
      if (const auto gauge = TideNow(chart, object.number))
        DrawTideGauge(job.canvas, object.pixel, *gauge);
    } else if (const auto arrow = CurrentNow(chart, object.number)) {
      DrawCurrentArrow(job.canvas, job.view, object.pixel, *arrow);
    }
  }
}

tRef<tChartObjectInfo> ChartObjectNear(const tOpenChart& chart, const tChartWindow& window,
                                       const tViewTransform& view, tScreenPoint cursor,
                                       int within) {
  tRef<tChartObjectInfo> nearest;
  for (const tShownObject& object : ObjectsIn(chart, window, view)) {
    const int distance = DistanceSquared(object.pixel, cursor);
    const auto info = distance <= within ? NewInfo(chart, object) : tRef<tChartObjectInfo>();
    if (!info) continue;
    info->name = TitleFromChartText(object.name);
    info->position = FromChart(object.place);
    info->object = object.number;
    info->pixel = object.pixel;
    nearest = info;
    within = distance;
  }
  return nearest;
}

std::optional<tChartDetails> PortServices(const tOpenChart& chart, const tSharedHandle& object) {
  const auto* port = InfoOf<tChartObjectInfo>(object);
  if (!port || port->kind != tMapObjectKind::ChartPort) return {};
  const chart::tObjectTables* tables = chart.TablesOf(port->chart);
  if (!tables) return {};
  tChartDetails details{port->name, port->position, {}};
  for (const chart::tService& group : tables->Services(port->object)) {
    details.groups.push_back({TitleFromChartText(group.name), {}});
    for (const chart::tService& service : group.members)
      details.groups.back().lines.push_back(TitleFromChartText(service.name));
  }
  return details;
}
