#pragma once

#include "graphics/rect.h"
#include "userdata/settings/map_view.h"

/** A map page among the pages of its group. */
struct tMapSeat {
  /** Of the page at this place in the group that is shown. */
  static tMapSeat At(const tRect& window);

  tRect window;
  int pages = 1;
  bool isSelected = true;
  bool isInTwoMaps = false;
};

/** Where the parts of a map page lie. */
struct tMapLayout {
  static constexpr int kStatusBarHeight = 29, kTitleHeight = 22;

  tMapLayout() = default;
  tMapLayout(const tMapSeat& seat, tMapMode mode, bool isSimulated);

  tRect window;
  tRect area;  // of the map; the status bar lies over its foot
  tString title;
  bool hasStatusBar = false;
  bool isFramed = false;

  tSize AreaSize() const { return {area.Width(), area.Height()}; }
  bool IsFullScreen() const { return window.Width() == 800 && window.Height() == 600; }
  /** What the status bar leaves of the area. */
  tRect OpenArea() const;
};
