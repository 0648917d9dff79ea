#pragma once

#include "ui/toolkit/page_names.h"
#include "userdata/window_key.h"

/** What the GroupManager shows, for whoever asks from any task. */
struct tShownGroup {
  int mode = 0;
  int group = 0;
  int pages = 0;
  int selectablePages = 0;
  int configurablePages = 0;
  int selectedPage = -1;
  tWindowKey front;  // of the topmost popup, else of the page that has the keys
  int popups = 0;

  bool Is(tPages wanted) const { return PagesOf(mode, group) == wanted; }
};

tShownGroup ShownGroup();
/** For the GroupManager. */
void SetShownGroup(const tShownGroup& shown);
