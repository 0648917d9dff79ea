#include "map/chart/start.h"

#include <array>

#include "map/chart/chart_colours.h"
#include "map/chart/chart_cursor.h"
#include "map/chart/chart_layers.h"
#include "map/chart/chart_objects.h"
#include "map/chart/chart_zoom.h"
#include "map/chart/station_now.h"
#include "map/chart_engine/catalogue/catalogue.h"
#include "map/database/map_draw_job.h"
#include "map/database/vector_charts.h"

namespace {

/** Three tasks come here. Each takes the open chart first, which also guards the members. */
class tCharts : public tVectorCharts {
 public:
  bool TakeOverView(tMapDrawJob& job) override {
    const tOpenChart chart;
    std::optional<tChartWindow>& window = windows.at(job.window);
    // Memory of that size would come fresh from the system for every picture.
    chart::tSurface drawing = window ? std::move(window->drawing) : chart::tSurface();
    window.reset();
    if (chart.File())
      window =
          tChartWindow::Prepare(*chart.File(), job.view, job.canvas.GetSize(), job.slot.mapData);
    if (!window) return false;
    window->drawing = std::move(drawing);
    job.slot.isOverZoomed = window->IsMagnified();
    return true;
  }

  void DrawLayer(tMapDrawJob& job) override {
    const tOpenChart chart;
    std::optional<tChartWindow>& window = windows.at(job.window);
    if (job.Layer() == kChartOutlinesLayer) {
      if (chart.File()) DrawChartOutlines(*chart.File(), job);
    } else if (job.slot.showsCharts && window) {
      DrawChartLayer(chart, *window, job);
    }
  }

  tCursorAnswer ObjectAtCursor(const tCursorQuery& query) override {
    const tOpenChart chart;
    const std::optional<tChartWindow>& window = windows.at(query.window);
    return window ? ChartAtCursor(chart, *window, query) : tCursorAnswer();
  }

  std::optional<double> Zoom(const tChartZoomQuery& query) override {
    const tOpenChart chart;
    return chart.File() ? zoom.Step(*chart.File(), query) : std::nullopt;
  }

  std::optional<tChartDetails> ObjectDetails(const tSharedHandle& object) override {
    return PortServices(tOpenChart(), object);
  }

  std::optional<tChartDetails> PointObjects(const tSharedHandle& object) override {
    return FeatureDetails(object);
  }

  void ReloadCharts() override {
    tOpenChart chart;
    windows.fill({});
    zoom = {};
    ForgetStations(chart);
    const tMapData mapData = kMapData.Load();
    if (mapData.source != kVectorCharts) return chart.Close();
    chart.Choose(mapData.chart);
    if (chart.File()) LoadChartColours(chart.File()->Format());
  }

 private:
  std::array<std::optional<tChartWindow>, kMapViews> windows;
  tChartZoom zoom;
};

tCharts gCharts;

}  // namespace

void StartCharts() {
  // The catalogue is read at its first use, in one run that is too long for a task.
  chart::InfoOf(chart::tClass::Coastline);
  SetVectorCharts(&gCharts);
}
