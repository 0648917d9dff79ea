#include "map/chart/chart_window.h"

#include "core/unit_settings.h"
#include "map/chart_engine/view/fit_view.h"
#include "map/database/vector_charts.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_view.h"

namespace {

/** The widest ranges at which these are shown. */
constexpr double kPortsRange = 3, kStationsRange = 12, kPredictionsRange = 0.375;

/** In the order of kChartLayerNames. */
enum tLayer { kCoastline, kText, kContours, kAids, kPorts, kStations, kSoundings };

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

std::optional<chart::tLens> Fit(const chart::tChartFile& file, double range,
                                const chart::tViewport& viewport, chart::tPoint place) {
  const auto view =
      chart::FitView(file, {.range = std::max(range, chart::ClosestRange(file.Format()))}, place);
  if (!view) return {};
  return chart::tLens(*view, viewport);
}

}  // namespace

std::optional<tChartWindow> tChartWindow::Prepare(const chart::tChartFile& file,
                                                  const tViewTransform& view, tSize picture,
                                                  const tMapData& mapData) {
  const auto viewport = ViewportOf(view, picture);
  const double range = ChartRangeOf(view);
  const auto lens = viewport ? Fit(file, range, *viewport, viewport->centre) : std::nullopt;
  if (!lens) return {};
  return tChartWindow{.lens = *lens,
                      .range = range,
                      .options = OptionsOf(mapData),
                      .showsPorts = range <= kPortsRange && IsShown(kPorts),
                      .showsStations = range <= kStationsRange && IsShown(kStations),
                      .showsPredictions = range <= kPredictionsRange};
}

std::optional<chart::tLens> tChartWindow::LensAt(const chart::tChartFile& file,
                                                 chart::tPoint place) const {
  return Fit(file, range, lens.Viewport(), place);
}
