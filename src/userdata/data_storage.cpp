#include "userdata/data_storage.h"

#include <algorithm>

tDataStorage::tDataStorage(tStoredObjects& objects)
    : tWaypointList(objects),
      tRouteList(objects),
      tTrailList(objects),
      tIconList(objects),
      tPageLayouts(objects),
      tLayerTable(objects),
      tSettingsTable(objects),
      objects(objects) {
  objects.Load([this](const tObjectKey& key, tMemoryStream& body) {
    switch (key.type) {
      case tObjectType::Waypoint:
        return LoadWaypoint(key.id, body);
      case tObjectType::Icon:
        return LoadIcon(key.part, body);
      case tObjectType::Route:
        return LoadRoute(key.id, body);
      case tObjectType::Trail:
        return LoadTrail(key.id, body);
      case tObjectType::TrailPoints:
        return LoadTrailPoints(key.id, key.part, body);
      case tObjectType::PageMode:
        return LoadMode(key.id, body);
      case tObjectType::PageGroup:
        return LoadGroup(key.id, key.part, body);
      case tObjectType::Setting:
        return LoadSetting(key.id, key.part, body);
      case tObjectType::Selections:
        return LoadSelections(body);
      case tObjectType::MapLayers:
        return LoadLayers(body);
    }
  });
  FinishTrails();
}

tStoreResult tDataStorage::SaveAll() {
  const auto lock = Lock();
  // Each has its turn even when the flash is full: a smaller object may still fit.
  const bool saved[] = {SaveSettings(), SaveRoutes(), SavePages(), SaveChangedLayers(),
                        SaveTrails()};
  return std::ranges::count(saved, false) == 0 ? kStored : kStorageFull;
}

void tDataStorage::EraseAll() {
  const auto lock = Lock();
  ForgetWaypoints();
  ForgetRoutes();
  ForgetTrails();
  ForgetIcons();
  ForgetPages();
  ForgetLayers();
  ForgetSettings();
  objects.EraseAll();
}
