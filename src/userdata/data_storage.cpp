#include "userdata/data_storage.h"

#include <algorithm>

#include "userdata/settings/serial_number.h"

tDataStorage::tDataStorage(tDSStore& flash)
    : tStoredObjects(flash),
      tWaypointList(static_cast<tStoredObjects&>(*this)),
      tRouteList(static_cast<tStoredObjects&>(*this)),
      tTrailList(static_cast<tStoredObjects&>(*this)),
      tIconList(static_cast<tStoredObjects&>(*this)),
      tPageLayouts(static_cast<tStoredObjects&>(*this)),
      tLayerTable(static_cast<tStoredObjects&>(*this)),
      tSettingsTable(static_cast<tStoredObjects&>(*this)) {
  Load([this](const tObjectKey& key, tMemoryStream& body) {
    switch (key.type) {
      case tDSType::Waypoint:
        return LoadWaypoint(key.id, body);
      case tDSType::Icon:
        return LoadIcon(key.part, body);
      case tDSType::Route:
        return LoadRoute(key.id, body);
      case tDSType::TrailHeader:
        return LoadTrail(key.id, body);
      case tDSType::TrailChunk:
        return LoadTrailPoints(key.id, key.part, body);
      case tDSType::PageMode:
        return LoadMode(key.id, body);
      case tDSType::PageGroup:
        return LoadGroup(key.id, key.part, body);
      case tDSType::Setting:
        return LoadSetting(key.id, key.part, body);
      case tDSType::Selections:
        return LoadSelections(body);
      case tDSType::MapLayers:
        return LoadLayers(body);
    }
  });
  FinishTrails();
  // A power cut may have kept a route as it was before its waypoint went.
  for (int i = 0; i < GetRouteCount(); ++i) {
    const int route = GetRouteAt(i);
    for (int index = GetRoutePointCount(route); index-- > 0;) {
      if (!GetWaypoint(GetRoutePoint(route, index))) DeleteRoutePoint(route, index);
    }
  }
  SaveRoutes();  // before another waypoint gets such a number
}

tStoreResult tDataStorage::SaveAll() {
  auto lock = Lock();
  // Each has its turn even when the flash is full: a smaller object may still fit.
  const bool saved[] = {SaveSettings(), SaveRoutes(), SavePages(), SaveChangedLayers(),
                        SaveTrails()};
  const tStoreResult result = std::ranges::count(saved, false) == 0 ? kStored : Refusal();
  isRefusing = result != kStored;
  lock.unlock();
  DeleteReplaced();
  return result;
}

void tDataStorage::EraseAll() {
  const auto lock = Lock();
  // To a PC and on the boat's network it is the same unit afterwards.
  constexpr int kNumber = kSerialNumber.number;
  tMemoryStream serialNumber;
  const bool isNumbered = ReadSetting(kNumber, 0, serialNumber) == 0;
  ForgetWaypoints();
  ForgetRoutes();
  ForgetTrails();
  ForgetIcons();
  ForgetPages();
  ForgetLayers();
  ForgetSettings();
  tStoredObjects::EraseAll();
  if (isNumbered && WriteSetting(kNumber, 0, serialNumber) == 0) SaveSetting(kNumber, 0);
}
