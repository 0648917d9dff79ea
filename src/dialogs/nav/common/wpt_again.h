#pragma once

#include "dialogs/nav/common/new_waypoint.h"
#include "ui/toolkit/window.h"

/** A screen that WPT opens about what lies under a map's cursor. WPT again saves the boat's position,
 *  as on every page: who has lost somebody overboard does not look first where the cursor is.
 *
 *      AddWindow<tWptAgain<tEditTrailScreen>>(kEditTrailDialog); */
template <class tScreen>
class tWptAgain : public tScreen {
 public:
  using tScreen::tScreen;

  void OnWpt(bool pressed) override {
    const bool isAboutCursor = this->Parent() && this->Parent()->Key().kind == kPageWindow;
    if (!isAboutCursor) return tScreen::OnWpt(pressed);
    if (pressed) return;
    this->Close();
    QuickSaveWaypoint(*this);
  }
};
