#include "map/chart/chart_window.h"

#include <algorithm>

#include "core/unit_settings.h"
#include "map/chart/maps_in_sight.h"
#include "userdata/chart_layers.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_view.h"

namespace {

/** The widest ranges at which these are shown. */
constexpr double kPortsRange = 3, kStationsRange = 12, kPredictionsRange = 0.375;

/** In the order of kChartLayerNames. */
enum tLayer { kCoastline, kText, kContours, kAids, kPorts, kStations, kSoundings, kLayers };
static_assert(std::size(kChartLayerNames) == kLayers,
              "each layer has a name, and each name a layer");

bool IsShown(tLayer layer) {
  const tDataStorageProxy store;
  const auto group = store->GetLayerGroupState(kChartLayerGroup);
  const auto state = store->GetLayerState(kChartLayerGroup, kChartLayerNames[layer]);
  return group && group->visible && state && state->visible;
}

chart::tOptions OptionsOf(const tMapData& mapData) {
  using tShading = chart::tOptions::tShading;
  const tDepthUnit unit = kUnitSettings.Load().depth;
  return {.depthUnit = unit == tDepthUnit::Feet      ? chart::tUnit::Feet
                       : unit == tDepthUnit::Fathoms ? chart::tUnit::Fathoms
                                                     : chart::tUnit::Metres,
          .shading = mapData.safetyContour == 1 ? tShading::TenMetres
                     : mapData.safetyContour == 2 || mapData.safetyContour == 3
                         ? tShading::None
                         : tShading::FiveMetres,
          .international = !mapData.usSymbols,
          .contours = IsShown(kContours),
          .coastline = IsShown(kCoastline),
          .aids = IsShown(kAids),
          .texts = IsShown(kText),
          .soundings = IsShown(kSoundings)};
}

}  // namespace

std::optional<tChartWindow> tChartWindow::Prepare(const chart::tChartFile& file,
                                                  const tViewTransform& view, tSize picture,
                                                  const tMapData& mapData) {
  const auto viewport = ViewportOf(view, picture);
  const double range = ChartRangeOf(view);
  if (!viewport) return {};
  std::vector<chart::tLens> maps = MapsInSight(file, range, *viewport);
  if (maps.empty()) return {};
  return tChartWindow{.maps = std::move(maps),
                      .options = OptionsOf(mapData),
                      .showsPorts = range <= kPortsRange && IsShown(kPorts),
                      .showsStations = range <= kStationsRange && IsShown(kStations),
                      .showsPredictions = range <= kPredictionsRange};
}

const chart::tLens* tChartWindow::MapAt(chart::tPoint place) const {
  const auto map = std::find_if(maps.rbegin(), maps.rend(), [&](const chart::tLens& lens) {
    return lens.View().Map().bounds.Contains(place);
  });
  return map == maps.rend() ? nullptr : &*map;
}

bool tChartWindow::IsMagnified() const {
  const chart::tLens* const middle = MapAt(Viewport().centre);
  return (middle ? *middle : maps.back()).View().IsMagnified();
}
