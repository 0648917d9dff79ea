#pragma once

#include "ui/toolkit/window.h"

/** Tells that the card just inserted holds nothing that the unit can read. It goes with the card,
 *  or with EXIT. */
class tCardErrorNotice : public tWindow {
 public:
  explicit tCardErrorNotice(const tWindowOrder& order) : tWindow(order, tSize{30, 30}) {}
  void Open() override;
  void Draw() override;

 private:
  tString text;  // in its lines
  tScreenPoint textMiddle;
  tScreenPoint iconMiddle;
};
