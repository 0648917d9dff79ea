#pragma once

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
};

tShownGroup ShownGroup();
/** For the GroupManager. */
void SetShownGroup(const tShownGroup& shown);
