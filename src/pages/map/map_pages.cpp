#include "pages/map/map_pages.h"

#include "pages/map/map_page.h"
#include "pages/map/steering_page.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

void AddMapPages() {
  for (const auto& key : {kMapPage, kSecondMapPage}) AddWindow<tMapPage>(key);
  AddWindow<tSteeringPage>(kSteeringPage);
}
