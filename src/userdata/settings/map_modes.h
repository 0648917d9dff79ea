#pragma once

#include "userdata/settings/map_view.h"

/** What a mode makes of the map. Texts are English, for Tr(). */
struct tMapModeTraits {
  enum tLender { User, Menu, Screen };
  enum tEnd { KeepsView, LowersCursor, RestoresView };

  tMapMode mode;
  const char* title;
  /** Stands in the page's menu while the mode bars the way to the main menu and to other pages. */
  const char* menuHint;
  /** Who gets the map back. A screen waits unseen under it, a menu leads back to its page only. */
  tLender lender;
  /** What EXIT makes of the view: the one from before the mode comes back, or just the boat. */
  tEnd end;
  /** Turns as the user likes it. Else north is up, as the cursor's keys are. */
  bool turns = false;

  bool IsBorrowed() const { return lender == Screen; }
};
const tMapModeTraits& TraitsOf(tMapMode mode);
