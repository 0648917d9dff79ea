#pragma once

#include <optional>

#include "core/geo/view_transform.h"
#include "graphics/rect.h"
#include "map/chart_engine/view/lens.h"

/** Between the places and views of the map, and those of the charts. */

/** Nothing beyond 80 degrees of latitude. */
std::optional<chart::tPoint> ToChart(const tMercatorPoint& point);
tMercatorPoint FromChart(chart::tPoint metres);

/** The nautical miles that 256 pixels of a view show. */
double ChartRangeOf(const tViewTransform& view);

/** The view, on a picture of some size. Its centre is the middle of the screen. */
std::optional<chart::tViewport> ViewportOf(const tViewTransform& view, tSize picture);
