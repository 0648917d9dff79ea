#pragma once

#include <vector>

#include "userdata/numbered_list.h"

class tMemoryStream;
class tStoredObjects;

/** The routes, under ids of 0 to 99, sorted by name in lists. A route is a list of waypoint ids.
 *  Changes of its points show at once and are kept with SaveRoute, or within a minute. */
class tRouteList {
 public:
  static constexpr int kLimit = 100;
  static constexpr int kPointLimit = 100;

  int GetRouteCount() const;
  /** The id at a position of the list; kNoItem behind its end. */
  int GetRouteAt(int position) const;
  /** Where the route stands in the list; kNoItem when there is no such route. */
  int GetRoutePosition(int id) const;

  /** kStorageFull, or kRefused when there are 100 already. */
  tStoreResult AddRoute(int& id);
  void DeleteRoute(int id);
  void DeleteAllRoutes();
  tStoreResult SaveRoute(int id);

  /** Empty when there is no such route. */
  tString GetRouteName(int id) const;
  tStoreResult SetRouteName(int id, const tString& name);
  /** "Route" and the lowest free number. */
  tString GetDefaultRouteName() const;
  /** The wanted name, or the first that is free of "NAME 2", "NAME 3" and so on. */
  tString GetFreeRouteName(const tString& wanted) const;

  int GetRoutePointLimit() const { return kPointLimit; }
  int GetRoutePointCount(int id) const;
  /** The waypoint's id; kNoItem when the route or the point does not exist. */
  int GetRoutePoint(int id, int index) const;
  /** Puts a waypoint before the point `index`, or behind the last. kRefused for a position further
   *  out, kRouteFull with 100 points. */
  tStoreResult InsertRoutePoint(int id, int index, int waypoint);
  /** The waypoint itself stays: tWaypointList::FreeWaypoint. */
  void DeleteRoutePoint(int id, int index);
  int CountRoutesWithWaypoint(int waypoint) const;

  /** Which way the route is followed. A change turns the order of its points round. */
  bool GetRouteReversed(int id) const;
  void SetRouteReversed(int id, bool reversed);

 protected:
  explicit tRouteList(tStoredObjects& objects) : objects(objects) {}

  void LoadRoute(int id, tMemoryStream& body);
  bool SaveRoutes();
  void ForgetRoutes();

 private:
  struct tRoute {
    tString name;
    bool reversed = false;
    std::vector<std::uint16_t> points;
    bool changed = false;  // since it was saved

    void Fields(auto& record);
  };
  bool Save(int id, tRoute& route);

  tStoredObjects& objects;
  tNumberedList<tRoute, kLimit> routes;
};
