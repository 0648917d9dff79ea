#pragma once

#include <optional>

#include "userdata/numbered_list.h"
#include "userdata/waypoint.h"

class tMemoryStream;
class tStoredObjects;

/** The waypoints, each under a number (its id) of 0 to 999 that it keeps. Lists show them by
 *  position, sorted by name. Delete from the last position down when walking. */
class tWaypointList {
 public:
  static constexpr int kLimit = 1000;

  int GetWaypointLimit() const { return kLimit; }
  int GetWaypointCount() const;
  /** The id at a position of the list; kNoItem behind its end. */
  int GetWaypointAt(int position) const;
  std::optional<tWaypoint> GetWaypoint(int id) const;

  /** kStorageFull, or kRefused when there are 1000 already. */
  tStoreResult AddWaypoint(const tWaypoint& waypoint, int& id);
  tStoreResult SetWaypoint(int id, const tWaypoint& waypoint);
  /** Take it out of all routes first, telling the navigator. A number that a route still names is
   *  not given to a new waypoint. */
  void DeleteWaypoint(int id);
  /** For a waypoint whose point was just taken out of a route: deletes it when it was made for
   *  routes and no other one uses it. True when it went. */
  bool FreeWaypoint(int id);
  void DeleteAllWaypoints();

  /** The lowest number in three digits that no waypoint has as its name. */
  tString GetDefaultWaypointName() const;

 protected:
  explicit tWaypointList(tStoredObjects& objects) : objects(objects) {}
  virtual ~tWaypointList() = default;
  virtual bool IsInRoute(int waypoint) const = 0;

  void LoadWaypoint(int id, tMemoryStream& body);
  void ForgetWaypoints();

 private:
  tStoredObjects& objects;
  tNumberedList<tWaypoint, kLimit> waypoints;
};
