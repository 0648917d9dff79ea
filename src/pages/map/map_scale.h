#pragma once

#include "core/geo/mercator.h"
#include "core/unit_settings.h"
#include "graphics/rect.h"

enum class tZoom : int { Keep, In, Out };

/** How much of the world a map area shows. */
struct tMapScale {
  double rangeMetres = 0;  // on the ground, from its left edge to its right one
  int worldWidth = 100;    // the same in map metres
  /** A scale of the vector charts' own, not one of the user's round ranges. */
  bool isChartNative = false;

  /** The round range that is nearest to this one, or the next in or out, as far as the map can be
   *  drawn at it around `centre`. */
  tMapScale Stepped(tZoom zoom, const tMercatorPoint& centre, const tUnitSettings& units) const;
  /** Without the unit: "0.15", "400"; for charts "1/4". */
  tString Text(const tUnitSettings& units) const;
};

/** The place of the nearest round range among them all, and a round range in metres. */
int ZoomIndexOfRange(double metres, const tUnitSettings& units);
double RangeOfZoomIndex(int index, const tUnitSettings& units);

/** What auto zoom should do for a destination that lies at a pixel of an area. */
tZoom ZoomToKeepInView(tScreenPoint destination, tSize area);
