#pragma once

#include "graphics/canvas.h"
#include "services/plotjobs/layer_mail.h"
#include "userdata/settings/map_view.h"

/** One of the plotter's own layers while it is being drawn. The canvas is on the back buffer, ready
 *  for symbols and their texts, whatever the layer before has left there. */
struct tLayerDrawRequest : tLayerOrder {
  explicit tLayerDrawRequest(const tLayerOrder& order);

  /** As much of a straight line of the map as is in view, in slot 0. */
  void DrawSegment(const tMercatorPoint& from, const tMercatorPoint& to, int style);
  void DrawSymbol(const tMercatorPoint& place, int icon);

  tCanvas canvas;
  tMapLayers layers;
};
