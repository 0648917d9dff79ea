#pragma once

#include <optional>
#include <vector>

#include "core/text/string.h"
#include "map/chart/chart_places.h"
#include "map/chart_engine/drawing/options.h"
#include "map/chart_engine/file/chart_file.h"
#include "map/chart_engine/surface/surface.h"

struct tMapData;

/** What is kept of a map window that shows charts: from the start of a picture through its layers,
 *  and for the cursor after that. Used under a tOpenChart, and dropped with its file. */
struct tChartWindow {
  /** Nothing when no map of the chart is in sight. */
  static std::optional<tChartWindow> Prepare(const chart::tChartFile& file,
                                             const tViewTransform& view, tSize picture,
                                             const tMapData& mapData);

  /** The uppermost map there. Null where there is none. */
  const chart::tLens* MapAt(chart::tPoint place) const;
  const chart::tViewport& Viewport() const { return maps.back().Viewport(); }
  /** What the user looks at is closer than its map was made for. */
  bool IsMagnified() const;

  /** MapsInSight: at least one. */
  std::vector<chart::tLens> maps;
  chart::tOptions options = {};
  bool showsPorts = false;
  bool showsStations = false;
  /** Gauges and arrows in place of the stations' icons. */
  bool showsPredictions = false;

  /** Legacy: what the layers so far have drawn, and the aids among it. */
  struct tAid {
    int icon;
    tScreenPoint pixel;
    tString text;
    bool isDanger;
  };
  chart::tSurface drawing = chart::tSurface();
  std::vector<tAid> aids = {};
};
