#pragma once

#include <atomic>
#include <mutex>

#include "userdata/icon_list.h"
#include "userdata/layer_table.h"
#include "userdata/page_layouts.h"
#include "userdata/route_list.h"
#include "userdata/settings_table.h"
#include "userdata/stored_objects.h"
#include "userdata/trail_list.h"
#include "userdata/waypoint_list.h"

/** All that the unit keeps for its user, in memory and in the flash. The calls stand with their
 * kind of data, in the headers above. Each takes the lock, and gives and takes copies. */
class tDataStorage : private tStoredObjects,
                     public tWaypointList,
                     public tRouteList,
                     public tTrailList,
                     public tIconList,
                     public tPageLayouts,
                     public tLayerTable,
                     public tSettingsTable {
 public:
  /** Reads what the flash holds. */
  explicit tDataStorage(tDSStore& flash);

  /** Keeps others out for several calls in a row. The holder takes no other lock meanwhile. */
  [[nodiscard]] std::unique_lock<tMutex> Lock() const { return std::unique_lock(mutex); }

  /** Writes all that has changed into the flash. */
  tStoreResult SaveAll();
  /** Empties memory and flash. The unit goes off next; until then only SaveSetting writes, lest
   *  others put back what they remember. */
  void EraseAll();

  /** Since a SaveAll that found no room or a failing disk, until one succeeds: what changes meanwhile is
   *  forgotten when the unit goes off. */
  bool IsRefusing() const { return isRefusing; }
  bool IsStorageLow() const { return flash.IsLow(); }
  /** 0 empty to 1 full. */
  float GetStorageFill() const { return flash.GetFill(); }
  using tStoredObjects::changed;
  using tStoredObjects::Compact;
  using tStoredObjects::garbageMade;

 private:
  bool IsInRoute(int waypoint) const override { return CountRoutesWithWaypoint(waypoint) > 0; }

  std::atomic<bool> isRefusing = false;
};
