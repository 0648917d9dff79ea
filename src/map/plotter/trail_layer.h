#pragma once

#include "map/plotter/layer_draw_request.h"

/** The map window under the steering page's ring, which shows only the trail being recorded. */
constexpr int kSteeringMapWindow = 2;

/** All visible trails, the one being recorded on top. Discs mark where a line begins and ends. */
void DrawTrails(tLayerDrawRequest& request);
