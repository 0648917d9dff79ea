#pragma once

#include <vector>

#include "map/chart/chart_window.h"

/** The maps that a picture is made of, in the order of drawing: first the coarse ones, last that of
 *  its middle. They leave nothing bare that some map of the file could show. */
std::vector<chart::tLens> MapsInSight(const chart::tChartFile& file, const tChartWindow& window);
