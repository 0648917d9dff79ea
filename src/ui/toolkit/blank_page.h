#pragma once

#include "ui/toolkit/window.h"

/** Fills an empty place of a layout, or stands for a window that is still to come and then has its
 *  title. */
class tBlankPage : public tWindow {
 public:
  explicit tBlankPage(const tWindowOrder& order, const tString& title = {}) : tWindow(order) {
    SetTitle(title);
    hasTitleBar = !title.IsEmpty();
  }
};
