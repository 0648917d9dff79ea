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
  /** Nothing when the chart has no map for the middle of the view. */
  static std::optional<tChartWindow> Prepare(const chart::tChartFile& file,
                                             const tViewTransform& view, tSize picture,
                                             const tMapData& mapData);

  /** The map for a place at the window's range. */
  std::optional<chart::tLens> LensAt(const chart::tChartFile& file, chart::tPoint place) const;

  /** Of the map in the middle. */
  chart::tLens lens;
  double range;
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
  };
  chart::tSurface drawing = chart::tSurface();
  std::vector<tAid> aids = {};
};
