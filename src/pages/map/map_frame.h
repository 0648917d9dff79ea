#pragma once

#include <optional>

#include "core/geo/view_transform.h"
#include "graphics/canvas.h"

/** Where a picture of the map lies on the screen: `area` shows it from its pixel `scroll` on, tilted
 *  when the view is. Turns places into pixels of the screen and back. */
struct tMapFrame {
  const tViewTransform& view;
  tScreenPoint scroll;
  tRect area;

  tScreenPoint Corner() const { return {area.left, area.top}; }

  /** May lie beside the area. Nothing for what is far off, or behind the eye of a tilted view. */
  std::optional<tScreenPoint> ToScreen(const tMercatorPoint& place) const;
  std::optional<tScreenPoint> FromPicture(tPlanePoint pixel) const;
  tScreenPoint ToPicture(tScreenPoint onScreen) const;
  tMercatorPoint ToWorld(tScreenPoint onScreen) const;

  /** As much of a straight line of the map as can be seen. */
  void DrawSegment(tCanvas& canvas, const tMercatorPoint& from, const tMercatorPoint& to,
                   int style) const;
};
