#pragma once

#include <optional>

#include "core/geo/screen_point.h"

class tCanvas;
class tViewTransform;

/** Tide and current stations as maps and charts show them from close by, in the user's units. */

/** The icon set of the unit's own marks for maps. */
constexpr int kMapIconSet = 2;
/** The stations from further away. */
constexpr int kTideStationIcon = 25, kCurrentStationIcon = 26;

/** Heights in metres: now, and the high and low water between which it lies. */
struct tTideGauge {
  std::optional<float> now, high, low;
  bool isFalling = false;
};

struct tCurrentArrow {
  float knots = 0;
  /** Degrees, true, towards which it flows. Above 360 it is not known, and the station's icon
   *  stands for the arrow. */
  float direction = 0;
};

/** False when too little is known to draw it. Both leave the canvas's colours and font as they were;
 *  the icon set may be kMapIconSet. */
bool DrawTideGauge(tCanvas& canvas, tScreenPoint at, const tTideGauge& gauge,
                   bool outlined = false);
void DrawCurrentArrow(tCanvas& canvas, const tViewTransform& view, tScreenPoint at,
                      const tCurrentArrow& current, bool outlined = false);

/** Near enough to the screen for a part of a symbol, or of a label, to be on it. */
bool IsInSymbolMargin(const tViewTransform& view, tScreenPoint pixel);
bool IsInLabelMargin(const tViewTransform& view, tScreenPoint pixel);
