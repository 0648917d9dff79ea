#pragma once

#include "map/chart_engine/catalogue/names.h"

namespace chart {

/** What the user wants to see of a chart. */
struct tOptions {
  tUnit depthUnit = tUnit::Metres;
  /** Down to where the water is blue. */
  enum class tShading { FiveMetres, TenMetres, None } shading = tShading::FiveMetres;
  /** Symbols as on international charts; else as on those of the United States. */
  bool international = true;
  /** White in place of black, for a host that does not exchange the two itself. */
  bool night = false;

  /** What each of these hides is told by IsShown. All else is always drawn. */
  bool contours = true;
  bool coastline = true;
  bool aids = true;
  bool texts = true;
  bool soundings = true;
};

}  // namespace chart
