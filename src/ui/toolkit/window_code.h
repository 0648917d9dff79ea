#pragma once

/** What the shell tells a window: tWindow::HandleKey takes these. */
enum tWindowCode : int {
  kOpenWindow = 0,  // build the controls and fill them

  // Keys go down with the odd code, also at every repeat, and up with the even one that follows.
  kUpKey = 1,
  kDownKey = 3,
  kLeftKey = 5,
  kRightKey = 7,
  kEntKey = 9,
  kExitKey = 11,
  kWptKey = 13,
  kPagesKey = 15,
  kMenuKey = 17,
  kSpareKey = 19,
  kZoomInKey = 21,
  kZoomOutKey = 23,
  kBothZoomKeys = 25,
  kPwrKey = 27,
  kLastKey = 30,

  // Draw now, as:
  kShowBehind = 41,   // a window of the page group that is not selected
  kShowInFront = 42,  // the window that the user works in
  kShowActivePage = 43,
  kShowUnderPopup = 44,  // selected, with a popup over it
  kShowHelp = 45,        // in front, and no key for a while: explain what has the focus
  kShowHelp2 = 46,
  kShowPicked = 47,  // while the user picks a window: the one he stands on, by blink phase
  kShowPickedOff = 48,
  kCovered = 49,  // nothing of it can be seen: draw nothing

  kBuildPageMenu = 50,
  kDataChanged = 51,  // units, language or another setting changed: read again what is shown
  kUnitGoesOff = 52,  // take what was entered
};

constexpr int KeyUp(int keyCode) { return keyCode + 1; }
