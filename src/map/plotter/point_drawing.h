#pragma once

#include <span>

#include "core/unit_settings.h"
#include "map/plotter/layer_draw_request.h"
#include "userdata/waypoint.h"

/** Icons, names and radar targets show in views that are finer than this. */
int MetresPerPixelForDetails();

/** Draws waypoints as a map window shows them: symbol, name and distance from the boat, in the
 *  canvas's text colours and icon set. */
class tWaypointMarker {
 public:
  tWaypointMarker(const tMapLayers& layers, const tViewTransform& view);

  void Draw(tCanvas& canvas, tScreenPoint at, const tWaypoint& waypoint,
            bool outlined = false) const;
  /** At its place in the layer, when that is in view. */
  void Draw(tLayerDrawRequest& request, const tWaypoint& waypoint) const;
  /** One that the shown maps do not mark themselves. */
  void DrawMapPlace(tLayerDrawRequest& request, const tMercatorPoint& position,
                    const tString& name) const;

  tString DistanceText(const tWaypoint& waypoint) const;

 private:
  bool showsSymbol, showsName, showsDistance;
  tLatLon boat;
  tUnitSettings units;
};

void DrawTargetMarker(tCanvas& canvas, tScreenPoint at, const tString& name, int symbol,
                      bool outlined = false);

// ---- the layers
void DrawIcons(tLayerDrawRequest& request);
/** The user's own; those that were made for routes come with their routes. Vessels that have called are
 *  drawn whatever the layers. */
void DrawWaypoints(tLayerDrawRequest& request);
void DrawListedWaypoints(tLayerDrawRequest& request, std::span<const int> waypoints);
void DrawRadarTargets(tLayerDrawRequest& request);
