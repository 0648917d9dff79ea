#pragma once

#include <memory>

#include "instruments/overlays/overlay_painter.h"
#include "instruments/overlays/overlay_set.h"
#include "kernel/mutex.h"

/** The boxes of a page that is on the screen. The page draws them and the screens of "Overlay Data"
 *  edit them, each under its own window's lock, so they have a lock of their own. */
struct tShownOverlays {
  static constexpr int kNone = -1;

  tMutex mutex{tLockRank::Window};
  tOverlaySet set;
  tOverlayPainter painter;
  /** The page's down to where it shows boxes, which bounds the moves. */
  tRect place;
  /** The box that the user moves: seen even when it is off or has no reading. */
  int moved = kNone;

  /** Pictures since the boxes were loaded or changed. */
  unsigned frames = 0;
  /** For which they were last placed. */
  tRect area;
};

/** Those of the page whose menu was built last; null once that page has gone. */
std::shared_ptr<tShownOverlays> ActiveOverlays();
void SetActiveOverlays(const std::shared_ptr<tShownOverlays>& overlays);
