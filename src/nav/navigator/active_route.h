#pragma once

#include <functional>
#include <limits>
#include <optional>

#include "nav/gps/gps_fix.h"
#include "userdata/settings/nav_destination.h"

/** How to begin a route. */
struct tRouteStart {
  int route = kNoItem;
  int point = 0;  // to sail to first
  /** Begins with the leg that lies nearest to the boat instead. From beyond the route's end she goes
   *  back to that. */
  bool findNearest = false;
  /** The first leg begins where the boat is, also when it leads to a later point. */
  bool legFromStart = false;
};

/** Where the boat sets out. */
struct tStartPlace {
  tStartPlace(const tLatLon& position, bool isKnown = true)
      : position(position), isKnown(isKnown) {}
  tLatLon position;
  bool isKnown;  // otherwise she was there last, and the way begins with the next position
};

/** Where the unit is going: nowhere, straight to a place, or from point to point of a route. Has the
 *  `Navigation` service work by the leg. All that belongs to it is kept at every change, so that the
 *  unit goes on after power-off as if nothing had been.
 *
 *  While a simulated boat sails it, the way of the real one waits where that was left, and goes on
 *  with the first position of a receiver. What the user chooses meanwhile begins there, unless she lies
 *  at anchor beside one that is only shown.
 *
 *  Guarded by the system object's mutex: everybody but the navigator asks that. */
class tActiveRoute {
 public:
  /** False, with nothing changed, when there is no such waypoint. */
  bool GoToWaypoint(int waypoint, const tStartPlace& from, bool isManOverboard);
  /** To anything else, which is described but for the way there. The anchor lies where the boat is. */
  void GoToPlace(tNavDestination place, const tStartPlace& from);
  /** False, with nothing changed, when the route has no such point. */
  bool StartRoute(const tRouteStart& start, const tStartPlace& from);
  /** False where the route ends. Points that lie where this one does have been reached with it. */
  bool AdvanceLeg();
  /** From the last point back along the route, whose direction changes. */
  bool TurnBack();
  /** To the last mark again, from elsewhere. The line from the mark before it leads there, as it may keep clear
   *  of something; from beyond its end a new one does. False when that is the line under way, or when another
   *  mark lies ahead. */
  bool ComeBack(const tLatLon& here);
  void Stop();
  /** Nobody watches the anchor any more. */
  bool OnAnchorWeighed();
  /** After power-on. */
  void Restore();

  /** With each valid fix, before anybody looks at the leg. True when another one is under way now. Where a
   *  simulated boat has been put she begins anew, but at anchor she has dragged there. */
  bool OnPosition(const tGpsFix& fix, bool isPut = false);
  void SetProgress(const tLegProgress& progress);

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
  bool IsManOverboard() const { return now.isManOverboard && now.GoesTo(now.targetWaypoint); }
  /** The real boat lies there, while one that is only shown has been sent elsewhere. */
  bool HasLeftAnchor() const {
    return now.boat == tSailedBy::ShownBoat && waiting.IsAtAnchor() && !now.IsAtAnchor() &&
           !IsManOverboard();
  }
  /** She has left the mark at the end of this leg well behind, and lies on the next one. */
  bool HasRoundedMark(const tLatLon& boat) const;
  /** Places in the route, or kNoItem. */
  int LegIndex() const { return FollowsRoute() ? now.legIndex : kNoItem; }
  int PreviousPointIndex() const;
  /** Nautical miles along the route from the end of this leg to the last point. */
  double RemainingAfterLeg() const { return remaining; }

 private:
  bool HasWaiting() const { return now.boat != tSailedBy::RealBoat; }
  /** What becomes of a way; an inactive one ends. */
  using tChange = std::function<tNavDestination(const tNavDestination&)>;
  /** To the ways of both boats. */
  bool Change(const tChange& change);
  void Choose(const tNavDestination& next);
  void BeginAnew(const tLatLon& here);
  /** Which the boat sails along after she was out of sight. */
  bool FindLegAhead(const tGpsFix& fix);
  void Begin(const tNavDestination& next, bool atOnce);
  void Save();

  tNavDestination now;
  tNavDestination waiting;  // of the real boat, while another sails
  double remaining = 0;
  /** To the end of this leg, in nautical miles, since it began with this boat. */
  struct tDistances {
    void Add(double distance);
    double last = std::numeric_limits<double>::infinity();
    double nearest = last;
  };
  tDistances toMark;
  std::optional<tGpsFix> seen;  // the last fix since the way began
  /** Where she was seen again, until she sails along a leg. */
  std::optional<tLatLon> cameUnseen;
};
