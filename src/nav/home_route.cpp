#include "nav/home_route.h"

#include <vector>

#include "core/text/translate.h"
#include "nav/delete_route.h"

tStoredRoute StoreHomeRoute(std::span<const tMercatorPoint> points, std::int32_t time) {
  // The room of the old one may be needed.
  if (!points.empty()) DeleteRoutesNamed("(Home)");
  return StoreRoute(Tr("(Home)"), std::vector(points.rbegin(), points.rend()), time);
}
