#pragma once

#include "userdata/settings/nav_destination.h"

/** How to begin a route. */
struct tRouteStart {
  int route = kNoItem;
  int point = 0;  // to sail to first
  /** Begins with the leg that lies nearest to the boat instead. */
  bool findNearest = false;
  /** The first leg begins where the boat is, also when it leads to a later point. */
  bool legFromStart = false;
  /** The boat may lie beyond the point already. */
  bool passedSuppressed = false;
};

/** Where the unit is going: nowhere, straight to a place, or from point to point of a route. Has the
 *  `Navigation` service work by the leg and is kept at every change, so that the unit goes on after
 *  power-off. Guarded by the system object's mutex: everybody but the navigator asks that. */
class tActiveRoute {
 public:
  /** False, with nothing changed, when there is no such waypoint. */
  bool GoToWaypoint(int waypoint, const tLatLon& from, bool isManOverboard);
  /** To anything else, which is described but for the way there. The anchor lies where the boat is. */
  void GoToPlace(tNavDestination place, const tLatLon& from);
  /** False, with nothing changed, when the route has no such point. */
  bool StartRoute(const tRouteStart& start, const tLatLon& from);
  /** The same way again from here: nobody knew where the boat was when it was chosen. */
  void BeginAnew(const tLatLon& here);
  /** False where the route ends. */
  bool AdvanceLeg();
  /** From the last point back along the route, whose direction changes. */
  bool TurnBack();
  void Stop();
  /** After power-on. */
  void Restore();

  // The user has changed his data. These answer whether navigation has stopped for it.
  bool OnWaypointChanged(int waypoint);
  /** Before the waypoint goes. Takes it out of the route that is followed. */
  bool OnWaypointDeleted(int waypoint);
  bool OnAllWaypointsDeleted();
  bool OnRouteReversed(int route);
  bool OnRoutePointInserted(int route, int index);
  bool OnRoutePointDeleted(int route, int index);
  bool OnRouteDeleted(int route);
  bool OnAllRoutesDeleted();

  const tNavDestination& Destination() const { return now; }
  bool FollowsRoute() const { return now.isActive && now.isRoute; }
  bool IsManOverboard() const;
  /** Places in the route, or kNoItem. */
  int LegIndex() const { return FollowsRoute() ? now.legIndex : kNoItem; }
  int PreviousPointIndex() const;
  /** Nautical miles along the route from the end of this leg to the last point. */
  double RemainingAfterLeg() const { return remaining; }

 private:
  bool Follows(int route) const { return FollowsRoute() && now.routeId == route; }
  bool GoesTo(int waypoint) const;
  /** False, with nothing changed, when the route has no such point. */
  bool SetLeg(int index, bool fromPreviousPoint, bool atOnce);
  bool SetLegOrStop(int index, bool fromPreviousPoint);
  bool StopIf(bool isGone);
  void Begin(const tNavDestination& next, bool atOnce);
  void Save();

  tNavDestination now;
  double remaining = 0;
  bool foundNearest = false;  // the route began with the leg nearest to the boat
};
