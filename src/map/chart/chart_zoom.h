#pragma once

#include <optional>

#include "map/chart_engine/file/chart_file.h"
#include "map/database/chart_questions.h"

/** Lets a map window step through the chart's own ranges. */
class tChartZoom {
 public:
  /** Map metres for a pixel; nothing when the chart has no map for that place and range. */
  std::optional<double> Step(const chart::tChartFile& file, tChartZoomQuery query);

 private:
  std::optional<double> Try(const chart::tChartFile& file, const tChartZoomQuery& query);

  int lastZoom = chart::tMap::kNativeZoom;
};
