#pragma once

#include "core/geo/view_transform.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "map/database/at5/styles.h"

/** The user may have the water of the maps white; by night that is black, which blinds nobody. */
struct tMapColours {
  bool isWaterWhite = false;
  int operator()(int colour) const {
    if (!isWaterWhite || colour != kMapWater) return colour;
    return tDisplay::IsNight() ? kBlack : kWhite;
  }
};

/** A style of lines at the scale of one view. */
class tLinePen {
 public:
  tLinePen(const tAT5LineStyleAttributes& style, const tViewTransform& view);

  /** Pixels; 0 draws nothing. */
  int Width() const { return width; }
  /** A tLineStyle. */
  int Code() const { return code; }

  /** Before it draws. */
  void SetLineStyle(tCanvas& canvas, tMapColours colours) const;
  /** Anywhere; false when no part of it is on the screen. */
  bool Draw(tCanvas& canvas, tPlanePoint from, tPlanePoint to) const {
    if (std::max(from.x, to.x) < reach.left || std::min(from.x, to.x) > reach.right ||
        std::max(from.y, to.y) < reach.top || std::min(from.y, to.y) > reach.bottom) {
      return false;
    }
    const bool isNear = reach.Contains(from.x, from.y) && reach.Contains(to.x, to.y);
    if (!isNear && !view.ClipToScreenMargin(from, to)) return false;
    canvas.DrawLine(from.x, from.y, to.x, to.y, code);
    return true;
  }

 private:
  const tAT5LineStyleAttributes& style;
  const tViewTransform& view;
  int width = 0;
  int code = kLine1;
  tRect reach;  // from where it touches the screen
};
