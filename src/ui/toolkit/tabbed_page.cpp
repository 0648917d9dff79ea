#include "ui/toolkit/tabbed_page.h"

#include "ui/toolkit/group_box.h"

void tTabbedPage::SetArea(int groupBox) {
  area = groupBox;
  Control<tGroupBox>(area).SetTakesFocus(true);
}

tRect tTabbedPage::Area() const {
  const tControl* box = FindControl(area);
  return box ? box->GetRect() : Place();
}
