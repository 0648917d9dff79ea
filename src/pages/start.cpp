#include "pages/start.h"

#include "pages/data_panels.h"
#include "pages/gps_status_page.h"
#include "pages/map/map_pages.h"
#include "pages/position_page.h"
#include "ui/toolkit/window_factory.h"

void StartPages() {
  AddMapPages();
  AddDataPanels();
  for (const auto& key : {tPositionPage::kFirst, tPositionPage::kSecond}) {
    AddWindow<tPositionPage>(key);
  }
  for (const auto& key : {tGpsStatusPage::kPage, tGpsStatusPage::kDialog}) {
    AddWindow<tGpsStatusPage>(key);
  }
}
