#pragma once

#include "core/geo/position_settings.h"
#include "map/plotter/layer_draw_request.h"

/** Lines at round latitudes and longitudes of the user's datum, with their values along them. */
void DrawPositionGrid(tLayerDrawRequest& request);

/** Minutes of arc from line to line, where so many pixels span so many minutes. */
double GridStep(tPositionNotation notation, double minutes, int pixels);
/** A latitude or longitude without its letter and the zeros at its end: "N  41°30.000'" is 41°30'. */
tString TrimGridLabel(tString text, tPositionNotation notation);
/** Degrees by which a label is turned along a line, so that it never stands on its head. */
int GridLabelAngle(int lineDegrees);
