#pragma once

#include <vector>

#include "map/chart_engine/file/chart_file.h"
#include "map/chart_engine/view/lens.h"

/** The maps that a picture of this range is made of, the lowest first. Magnified ones lie below all
 *  others, the coarsest lowest; of the others that of the middle lies on top. They leave nothing bare
 *  that some map of the file could show. */
std::vector<chart::tLens> MapsInSight(const chart::tChartFile& file, double range,
                                      const chart::tViewport& viewport);
