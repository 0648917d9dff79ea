#pragma once

#include "services/plotjobs/plot_request.h"
#include "userdata/trail_points.h"
#include "userdata/trail_style.h"

class tCanvas;

/** Sets colours and pattern, and gives the line style that goes with them. */
int SetTrailStyle(tCanvas& canvas, const tTrailStyle& style);
/** The disc where a line of a trail begins or ends. */
void DrawTrailEnd(tCanvas& canvas, const tViewTransform& view, const tMercatorPoint& point);

/** Draws how a trail goes on into a finished picture of the map, so that the whole trail need not be
 *  drawn again. Where the trail is broken, either end gets a disc. A hidden trail stays hidden. */
void DrawTrailPoints(const tPlotRequest& picture, int trail, const tTrailPoints& points);
