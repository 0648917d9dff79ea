#pragma once

#include <optional>
#include <vector>

#include "core/geo/mercator.h"
#include "core/text/string.h"
#include "dialogs/nav/common/compass.h"
#include "userdata/waypoint.h"

/** The points of a route, and what its list tells of each. Distances are worked out when it is
 *  read; the texts when they are asked for, so a long route costs no more than a short one. */
class tRouteTable {
 public:
  struct tPoint {
    int id;
    tWaypoint waypoint;
    /** Nautical miles from the point before and from the first one; true bearing of the leg. */
    double leg = 0, total = 0, bearing = 0;
  };

  /** How the boat lies to the route. */
  struct tProgress {
    /** The point that it is going to. */
    int point = 0;
    std::int64_t secondsToGo = 0;
    double knots = 0;
  };

  /** Empty for a route that does not exist. Gives the row in which the point of `row` stands now, or
   *  the next one that is left: points come and go before it. */
  int Read(int route, int row = 0);
  int Count() const { return static_cast<int>(points.size()); }
  const tPoint& At(int row) const { return points[row]; }

  tString Distance(int row, bool fromFirst) const;
  tString Bearing(int row);
  tString Position(int row) const;
  /** Without progress the route is not followed. `now` is UTC. */
  tString TravelTime(int row, const std::optional<tProgress>& progress) const;
  tString ArrivalTime(int row, const std::optional<tProgress>& progress, std::int32_t now) const;

 private:
  /** Nothing for a point that lies behind the boat. */
  std::optional<std::int64_t> SecondsTo(int row, const std::optional<tProgress>& progress) const;

  std::vector<tPoint> points;
  tCompass compass;
};
