#include "userdata/route_list.h"

#include <algorithm>
#include <mutex>

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "userdata/stored_objects.h"

void tRouteList::tRoute::Fields(auto& record) {
  auto count = static_cast<std::uint16_t>(points.size());
  record.Text(name).Bool(reversed).UInt16(count);
  points.resize(std::min<int>(count, kPointLimit));
  record.UInt16(points);
}

int tRouteList::GetRouteCount() const {
  std::lock_guard lock(objects.mutex);
  return routes.Count();
}

int tRouteList::GetRouteAt(int position) const {
  std::lock_guard lock(objects.mutex);
  return routes.At(position);
}

int tRouteList::GetRoutePosition(int id) const {
  std::lock_guard lock(objects.mutex);
  return routes.PositionOf(id);
}

bool tRouteList::Save(int id, tRoute& route) {
  if (!objects.PutRecord({tDSType::Route, static_cast<std::int16_t>(id)}, route)) return false;
  route.changed = false;
  return true;
}

tStoreResult tRouteList::AddRoute(int& id) {
  std::lock_guard lock(objects.mutex);
  id = routes.FreeId();
  if (id == kNoItem) return kRefused;
  tRoute route;
  if (!Save(id, route)) {
    id = kNoItem;
    return objects.Refusal();
  }
  routes.Put(id, route);
  return kStored;
}

void tRouteList::DeleteRoute(int id) {
  std::lock_guard lock(objects.mutex);
  if (!routes.Find(id)) return;
  routes.Erase(id);
  objects.RemoveItem(tDSType::Route, id);
}

void tRouteList::DeleteAllRoutes() {
  std::lock_guard lock(objects.mutex);
  routes.Clear();
  objects.RemoveAll(tDSType::Route);
}

tStoreResult tRouteList::SaveRoute(int id) {
  std::lock_guard lock(objects.mutex);
  tRoute* route = routes.Find(id);
  if (!route) return kRefused;
  return Save(id, *route) ? kStored : objects.Refusal();
}

tString tRouteList::GetRouteName(int id) const {
  std::lock_guard lock(objects.mutex);
  const tRoute* route = routes.Find(id);
  return route ? route->name : tString();
}

tStoreResult tRouteList::SetRouteName(int id, const tString& name) {
  std::lock_guard lock(objects.mutex);
  const tRoute* route = routes.Find(id);
  if (!route) return kRefused;
  tRoute renamed = *route;
  renamed.name = name;
  if (!Save(id, renamed)) return objects.Refusal();
  routes.Put(id, renamed);
  return kStored;
}

tString tRouteList::GetDefaultRouteName() const {
  std::lock_guard lock(objects.mutex);
  const tString word = Tr("Route") + " ";
  return routes.FreeName([&](int number) { return word + IntText(number); });
}

tString tRouteList::GetFreeRouteName(const tString& wanted) const {
  std::lock_guard lock(objects.mutex);
  return routes.FreeName(
      [&](int number) { return number == 1 ? wanted : wanted + " " + IntText(number); });
}

int tRouteList::GetRoutePointCount(int id) const {
  std::lock_guard lock(objects.mutex);
  const tRoute* route = routes.Find(id);
  return route ? static_cast<int>(route->points.size()) : 0;
}

int tRouteList::GetRoutePoint(int id, int index) const {
  std::lock_guard lock(objects.mutex);
  const tRoute* route = routes.Find(id);
  const bool exists = route && index >= 0 && index < static_cast<int>(route->points.size());
  return exists ? route->points[index] : kNoItem;
}

tStoreResult tRouteList::InsertRoutePoint(int id, int index, int waypoint) {
  std::lock_guard lock(objects.mutex);
  tRoute* route = routes.Find(id);
  const int count = GetRoutePointCount(id);
  if (!route || index < 0 || index > count || waypoint < 0) return kRefused;
  if (count >= kPointLimit) return kRouteFull;
  route->points.insert(route->points.begin() + index, static_cast<std::uint16_t>(waypoint));
  route->changed = true;
  return kStored;
}

void tRouteList::DeleteRoutePoint(int id, int index) {
  std::lock_guard lock(objects.mutex);
  if (GetRoutePoint(id, index) == kNoItem) return;
  tRoute* route = routes.Find(id);
  route->points.erase(route->points.begin() + index);
  route->changed = true;
}

int tRouteList::CountRoutesWithWaypoint(int waypoint) const {
  std::lock_guard lock(objects.mutex);
  return static_cast<int>(std::ranges::count_if(routes.Ids(), [&](int id) {
    const auto& points = routes.Find(id)->points;
    return std::ranges::find(points, waypoint) != points.end();
  }));
}

bool tRouteList::GetRouteReversed(int id) const {
  std::lock_guard lock(objects.mutex);
  const tRoute* route = routes.Find(id);
  return route && route->reversed;
}

void tRouteList::SetRouteReversed(int id, bool reversed) {
  std::lock_guard lock(objects.mutex);
  tRoute* route = routes.Find(id);
  if (!route || route->reversed == reversed) return;
  route->reversed = reversed;
  std::ranges::reverse(route->points);
  route->changed = true;
}

void tRouteList::LoadRoute(int id, tMemoryStream& body) {
  if (!routes.IsNumber(id)) return;
  tRoute route;
  ReadFields(body, route);
  routes.Put(id, route);
}

bool tRouteList::SaveRoutes() {
  bool saved = true;
  for (const int id : routes.Ids()) {
    tRoute& route = *routes.Find(id);
    if (route.changed) saved = Save(id, route) && saved;
  }
  return saved;
}

void tRouteList::ForgetRoutes() { routes.Clear(); }
