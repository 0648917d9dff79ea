#include "nav/pages/pages.h"

#include "nav/pages/gps_status_page.h"
#include "nav/pages/position_page.h"
#include "ui/toolkit/window_factory.h"

void AddPositionPages() {
  for (const auto& key : {tPositionPage::kFirst, tPositionPage::kSecond}) {
    AddWindow<tPositionPage>(key);
  }
  for (const auto& key : {tGpsStatusPage::kPage, tGpsStatusPage::kDialog}) {
    AddWindow<tGpsStatusPage>(key);
  }
}
