#include "nav/home_route.h"

#include <vector>

#include "core/text/translate.h"
#include "nav/delete_route.h"

namespace {
tString Name() { return Tr("(Home)"); }
}  // namespace

void tHomeRoute::DeleteOld() { DeleteRoutes(Name()); }

tStoredRoute tHomeRoute::Store(std::span<const tMercatorPoint> points, std::int32_t time) {
  return StoreRoute(Name(), std::vector(points.rbegin(), points.rend()), time);
}
