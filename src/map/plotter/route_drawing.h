#pragma once

#include <vector>

#include "map/plotter/layer_draw_request.h"

/** The corners of the line that stands for a leg, both ends included: from 25 nautical miles on it
 *  bends along the great circle. */
std::vector<tMercatorPoint> GreatCircleLeg(const tMercatorPoint& from, const tMercatorPoint& to);

/** The route that the window plans or views; else the way to where the unit is going. */
void DrawRoutes(tLayerDrawRequest& request);
