#pragma once

#include <vector>

#include "core/text/string.h"
#include "radar/picture/radar_colours.h"
#include "radar/picture/radar_plan.h"

class tCanvas;

/** Ticks inside the rim and figures outside it, at their bearings from the boat: as many figures as
 *  keep clear of each other. It is laid out again only when the plan has changed. */
class tBearingScale {
 public:
  /** Without the figures that would run into a place that is `taken`. */
  void Draw(tCanvas& canvas, const tRadarPlan& plan, const tRadarElementColours& colours,
            const std::vector<tRect>& taken);

 private:
  struct tTick {
    tScreenPoint outer, inner;
  };
  struct tFigure {
    tScreenPoint at;
    tString text;
  };
  void LayOut();

  tRadarPlan laidFor;
  std::vector<tTick> ticks;
  std::vector<tFigure> figures;
};
