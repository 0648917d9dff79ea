#pragma once

#include <cmath>

#include "core/geo/lat_lon.h"
#include "core/settings_record.h"
#include "userdata/store_result.h"

enum class tTargetKind : std::int16_t { Waypoint = 0, Position = 1, MapObject = 2 };

/** The alarms that have been raised on a leg, or that it shall never raise. */
struct tRaisedGpsAlarms {
  bool anchor = false;
  bool offCourse = false;
  bool arrival = false;
  bool passed = false;  // or she has been at the mark

  bool operator==(const tRaisedGpsAlarms&) const = default;
  void Fields(auto& record) { record.Bool(anchor, offCourse, arrival, passed); }
};

/** What has happened on a leg, so that the user and his autopilot hear of each thing once. */
struct tLegProgress {
  bool hasArrived = false;
  bool hasPassed = false;
  /** From elsewhere, to his last mark, at which he has been. */
  bool comesBack = false;
  /** Along a route, from a mark perhaps, at which she has not arrived. Ends with the first look. */
  bool isSettingOut = false;
  tRaisedGpsAlarms raised = {};

  bool operator==(const tLegProgress&) const = default;
  void Fields(auto& record) {
    record.Bool(hasArrived, hasPassed, comesBack, isSettingOut).Part(raised);
  }
};

/** Whose way it is. */
enum class tSailedBy : std::uint8_t {
  RealBoat = 0,
  SimulatedBoat = 1,  // where no receiver is heard
  ShownBoat = 2,      // simulated, on a real one: nothing of it lasts
};

/** Where the unit is going. The navigator keeps it (nav/navigator/active_route.h), everybody else
 *  only reads: kNavDestination.Load(). What belongs to no destination of the present kind means
 *  nothing. */
struct tNavDestination {
  bool isActive = false;
  bool isAnchor = false;  // the place that the boat must not leave
  bool isGoto = false;    // straight to a waypoint or an object of the map
  bool isRoute = false;

  tLatLon legFrom = {};
  tLatLon legTo = {};
  tString name = {};
  std::int32_t symbol = 0;

  int routeId = kNoItem;
  int legIndex = kNoItem;  // of the route's point at the end of the leg
  /** The leg begins where the boat was when it started, not at the point before. */
  bool legFromStart = false;
  tLatLon finalTo = {};
  tString finalName = {};
  std::int32_t finalSymbol = 0;

  tTargetKind targetKind = tTargetKind::Waypoint;
  int targetWaypoint = 0;
  bool isManOverboard = false;

  /** The way begins where the boat is with the next position: nobody knows yet where that is, or the
   *  place that she goes to has moved. */
  bool isStartOpen = false;
  /** The route was begun with the leg that lay nearest to the boat, or she came back to its end from beyond. */
  bool beganNearest = false;
  tSailedBy boat = tSailedBy::RealBoat;
  tLegProgress progress = {};

  /** Nothing has to be kept clear of by the line itself, as between two marks of a route. */
  bool BeganAtBoat() const { return !isRoute || legFromStart; }
  bool Follows(int route) const { return isActive && isRoute && routeId == route; }
  bool IsAtAnchor() const { return isActive && isAnchor; }
  bool GoesTo(int waypoint) const {
    return isActive && isGoto && targetKind == tTargetKind::Waypoint && targetWaypoint == waypoint;
  }

  void Fields(auto& record) {
    int unused = 0;
    record.Bool(isActive, isAnchor, isGoto, isRoute);
    record.Double(legFrom.lat, legFrom.lon, legTo.lat, legTo.lon).Text(name).Int32(symbol);
    record.Int16(routeId, legIndex).Bool(legFromStart).Int16(targetWaypoint, targetKind);
    record.Bool(isManOverboard).UInt8(unused).Int16(unused);
    record.Double(finalTo.lat, finalTo.lon).Text(finalName).Int32(finalSymbol);
    record.Bool(isStartOpen, beganNearest).UInt8(boat).Part(progress);
  }
  void Mend() {
    if (boat > tSailedBy::ShownBoat) boat = tSailedBy::RealBoat;
    for (const double angle : {legFrom.lat, legFrom.lon, legTo.lat, legTo.lon}) {
      if (!std::isfinite(angle)) *this = {};
    }
  }
};
inline constexpr tSettingsRecord<tNavDestination> kNavDestination{.number = 27};
/** Its sub-record in which the way of the real boat waits while a simulated one sails. */
constexpr int kWaitingWay = 1;

/** What the user reads for the name of a place that he has gone to. "Cursor" and "Anchor", which
 *  nobody has named, are stored in English, since he may change his language. */
tString ShownName(const tString& stored);
