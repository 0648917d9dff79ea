#pragma once

#include "map/database/info_record.h"
#include "map/plotter/cursor_search.h"
#include "pages/map/map_frame.h"
#include "pages/map/map_scale.h"

/** What the map page asks of the map database. */

/** An object of the map under the cursor. */
struct tMapFeature : tObjectAtCursor {
  tMapObjectKind kind = tMapObjectKind::None;
  /** The name with what else the user wants to know: a town's country, a summit's height. */
  tString description;
  /** Of points and exits. */
  std::optional<tMercatorPoint> place;
  bool isCity = false;
};

/** Nothing without an object. */
std::optional<tMapFeature> DescribeObject(const tObjectAtCursor& found);

/** Over the map on the screen; left out while the window's maps are being drawn or searched. */
void DrawMapObject(tCanvas& canvas, const tMapFrame& frame, int window, const tSharedHandle& object,
                   bool outlined);

/** The scale at which the vector charts want to be shown; nothing where there are none. */
std::optional<tMapScale> AskChartScale(const tMapScale& now, tZoom zoom,
                                       const tMercatorPoint& centre, int areaWidth,
                                       const tUnitSettings& units);

bool MapsHaveAddresses();
