#pragma once

#include "ui/toolkit/page_container.h"

/** A page container with controls of its own. The pages lie in one of its group boxes, which the
 *  arrows reach like a control. */
class tTabbedPage : public tPageContainer {
 public:
  using tPageContainer::tPageContainer;

 protected:
  /** Names the group box that the pages fill, before the first AddPage. */
  void SetArea(int groupBox);
  tRect Area() const override;
  bool IsInStrip() const override { return Focus() == area || Focus() == kNoControl; }

 private:
  int area = kNoControl;
};
