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

  /** These three also hide all other thin lines of their colours: grey, black, red and violet. */
  bool contours = true;
  bool coastline = true;
  bool aids = true;  // and all point symbols
  bool texts = true;
  bool soundings = true;
};

}  // namespace chart
