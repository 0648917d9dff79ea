#pragma once

#include <cmath>

#include "core/geo/lat_lon.h"
#include "core/settings_record.h"
#include "userdata/store_result.h"

enum class tTargetKind : std::int16_t { Waypoint = 0, Position = 1, MapObject = 2 };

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

  void Fields(auto& record) {
    int unused = 0;
    record.Bool(isActive, isAnchor, isGoto, isRoute);
    record.Double(legFrom.lat, legFrom.lon, legTo.lat, legTo.lon).Text(name).Int32(symbol);
    record.Int16(routeId, legIndex).Bool(legFromStart).Int16(targetWaypoint, targetKind);
    record.Bool(isManOverboard).UInt8(unused).Int16(unused);
    record.Double(finalTo.lat, finalTo.lon).Text(finalName).Int32(finalSymbol);
  }
  void Mend() {
    for (const double angle : {legFrom.lat, legFrom.lon, legTo.lat, legTo.lon}) {
      if (!std::isfinite(angle)) *this = {};
    }
  }
};
inline constexpr tSettingsRecord<tNavDestination> kNavDestination{.number = 27};

/** What the user reads for the name of a place that he has gone to. "Cursor" and "Anchor", which
 *  nobody has named, are stored in English, since he may change his language. */
tString ShownName(const tString& stored);
