#pragma once

#include "userdata/data_storage.h"

/** How everybody reaches the user's data, from any task:
 *
 *      tDataStorageProxy store;
 *      for (int i = 0; i < store->GetWaypointCount(); ++i) {
 *        if (auto waypoint = store->GetWaypoint(store->GetWaypointAt(i))) ...
 *      }
 *      if (store->AddWaypoint(here, id) != kStored) ...
 *
 *  Until the unit's store is there, and in most tests, an empty one in memory answers. */
class tDataStorageProxy {
 public:
  tDataStorage* operator->() const;

  /** Null for a fresh store in memory. From then on the settings records (core/settings_record.h)
   *  are kept there too. */
  static void SetStore(tDataStorage* store);
};
