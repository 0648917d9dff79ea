#pragma once

#include "ui/toolkit/window.h"

/** Fills an empty place of a layout. */
class tBlankPage : public tWindow {
 public:
  explicit tBlankPage(const tWindowOrder& order) : tWindow(order) { hasTitleBar = false; }
};
