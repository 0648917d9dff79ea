#pragma once

#include <vector>

#include "core/geo/mercator.h"
#include "core/text/string.h"

/** What the pages and screens ask about vector charts, through tDatabaseProxy. */

struct tChartZoomQuery {
  enum tStep { Keep, In, Out };

  tMercatorPoint centre;
  double metresPerPixel = 0;
  /** The closest that a step in may go; 0 for no limit. */
  double minimum = 0;
  tStep step = Keep;
};

struct tChartDetailsGroup {
  tString heading;
  std::vector<tString> lines;
};

struct tChartDetails {
  tString title;
  /** Of a port. */
  tMercatorPoint position;
  std::vector<tChartDetailsGroup> groups;
};
