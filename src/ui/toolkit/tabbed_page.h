#pragma once

#include "ui/toolkit/page_container.h"

/** A page container with controls of its own. The pages lie in one of its group boxes. */
class tTabbedPage : public tPageContainer {
 public:
  using tPageContainer::tPageContainer;

 protected:
  /** The group box that the pages fill; name it before the first AddPage. */
  void SetArea(int groupBox) { area = groupBox; }
  tRect Area() const override;

 private:
  int area = kNoControl;
};
