#pragma once

#include <vector>

#include "core/geo/mercator.h"

/** What menus ask of the navigator and have it do. It fills this in when it starts; until then the
 *  unit goes nowhere. For any task. */
class tNavigationOrders {
 public:
  virtual ~tNavigationOrders() = default;

  /** Receivers on the network, among which one can be chosen. */
  virtual int CountReceivers() { return 0; }

  /** On the way to a destination, and whether it is a route's. */
  virtual bool HasLeg() { return false; }
  virtual bool FollowsRoute() { return false; }
  virtual void GoToCursor() {}
  /** From the leg that is nearest to the boat. */
  virtual void FollowRoute(int /*route*/) {}
  virtual void StopNavigation() {}

  // The user's things are about to go: nobody may steer by them any more.
  virtual void OnRouteDeleted(int /*route*/) {}
  virtual void OnAllRoutesDeleted() {}
  virtual void OnAllWaypointsDeleted() {}

  // The trail that is recorded, reduced to the turns that matter. kTrailRouteEvent tells when it is
  // there.
  virtual void RequestTrailRoute(int /*trail*/) {}
  /** The newest point last. Can be had once. */
  virtual std::vector<tMercatorPoint> TakeTrailRoute() { return {}; }
};

tNavigationOrders& NavigationOrders();
/** Null puts the quiet one back. */
void SetNavigationOrders(tNavigationOrders* orders);
