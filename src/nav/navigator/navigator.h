#pragma once

#include <cstdint>
#include <functional>
#include <type_traits>

#include "core/geo/magnetic_model.h"
#include "nav/navigator/active_route.h"
#include "nav/navigator/demo_tour.h"
#include "nav/navigator/fix_watch.h"
#include "nav/navigator/leg_alarms.h"
#include "nav/navigator/receiver_watch.h"
#include "nav/navigator/trail_recorder.h"
#include "nav/navigator/trail_replay.h"
#include "nav/navigator/user_timers.h"
#include "nav/present.h"

/** Leads the user where he wants to go: along routes from leg to leg, with a word when he arrives,
 *  leaves his course or loses his position. Records his trail and his trip on the way. What it knows
 *  stands in nav/present.h, where it goes in userdata/settings/nav_destination.h.
 *
 *  For any task. A new destination begins where the boat is, or will be with the first fix; it takes
 *  the place of the last one, and of the anchor watch. */
class tNavigator {
 public:
  // ---- where to. False, with everything as it was, when that is not there any more.
  bool GoToWaypoint(int waypoint);
  bool GoToManOverboard(int waypoint);
  void GoToCursor(const tLatLon& cursor);
  void GoToPosition(const tLatLon& position, const tString& name);
  /** Stays here; kGpsAlarmSettings.anchorOn has it watched. */
  void GoToAnchor();
  /** When the anchor alarm is on and nobody watches the real boat. */
  void WarnOfUnwatchedAnchor() const;
  void GoToMapObject(const tLatLon& position, tString name);
  bool FollowRoute(const tRouteStart& start);
  void StopNavigation();

  /** By way of the waypoint to where the unit is going, or on to it from there: along the route that
   *  is followed, or one that is made for it. Unless kStored, nothing has changed. */
  tStoreResult GoToViaTemporaryRoute(int waypoint) { return AddToRoute(waypoint, false); }
  tStoreResult AppendToTemporaryRoute(int waypoint) { return AddToRoute(waypoint, true); }

  /** On the way somewhere, and whether along a route. */
  bool HasLeg() const;
  bool FollowsRoute() const;

  // ---- the user's data. Whoever changes them says so; of what is deleted whole, before or after.
  /** Moved, renamed or edited. */
  void OnWaypointChanged(int waypoint);
  void OnWaypointDeleted(int waypoint);
  void OnAllWaypointsDeleted();
  void OnRouteReversed(int route);
  void OnRoutePointInserted(int route, int index);
  void OnRoutePointDeleted(int route, int index);
  void OnRouteDeleted(int route);
  void OnAllRoutesDeleted();

  /** The timers as they stand. Saving kUpTimer, kDownTimer and kAlarmClock sets them. */
  tUserTimers Timers() const;
  /** Sails a trail with the simulator; kNoItem ends it. */
  void StartTrailReplay(int which);

  tTrailRecorder trail;

 private:
  friend void StartNavigator();

  // ---- news, on the EventGenerator task
  void OnNavData(const tNavData& news);
  void OnTime(const tGpsTime& time);
  void OnLostFix();
  void OnAnchorAlarmSeen();

  void RecordMove(const tGpsFix& before);
  void KeepPosition(const tGpsFix& fix);
  /** True when the boat has another way than before. */
  bool FindWay(const tGpsFix& fix);
  void FollowLeg();
  /** The boat on the screen is the one whose way is watched. */
  bool IsLegWatched() const;
  void CheckLeg();
  void AskForLocalTime();
  void TellPorts();

  /** `setDestination` is told where the boat is. */
  bool Begin(const std::function<bool(const tStartPlace&)>& setDestination);
  void GoToPlace(const tNavDestination& place);
  void SetAlarms(const tGpsAlarmSettings& settings);
  void EndAnchorWatch();
  /** The user watches it no longer. */
  void OnAnchorWeighed();
  /** To the maps. */
  static void TellDestination();
  /** The user's data have changed. */
  template <class... Args>
  void Change(bool (tActiveRoute::*what)(Args...), std::type_identity_t<Args>... args);
  tStoreResult AddToRoute(int waypoint, bool isLast);

  // ---- settings
  void Apply(const tGpsAlarmSettings& wanted);
  void ApplySettings();
  void RestorePosition();
  void Attach();

  tActiveRoute route;
  tGpsFix onWay;  // the last of the boat that sails it
  tFixWatch fixes;
  tReceiverWatch receiver;
  tLegAlarms alarms;
  tLatLon countedTo;  // the way in trip and odometer
  tUserTimers timers;
  tMagneticModel compass;
  tTrailReplay replay;
  tDemoTour tour;
  bool hasAskedForTime = false;
  std::int64_t keptInDemoMs = 0;
};

tNavigator& Navigator();

/** Before the tasks start. */
void StartNavigator();
