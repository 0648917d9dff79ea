#pragma once

#include "services/plotjobs/plot_request.h"
#include "userdata/trail_points.h"

/** Draws how a trail goes on into a finished picture of the map, so that the whole trail need not be
 *  drawn again. Where the trail is broken, either end gets a circle. A hidden trail stays hidden. */
void DrawTrailPoints(const tPlotRequest& picture, int trail, const tTrailPoints& points);
