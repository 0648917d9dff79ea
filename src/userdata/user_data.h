#pragma once

#include <vector>

#include "core/news.h"
#include "userdata/store_result.h"
#include "userdata/trail_points.h"
#include "userdata/trail_style.h"
#include "userdata/user_icon.h"
#include "userdata/waypoint.h"

class tDataStorage;

/** What a user takes from one unit to another: his waypoints, routes, trails and icons, on their
 * way between the store and a file. */
struct tUserData {
  struct tRoute {
    tString name;
    bool reversed = false;
    std::vector<int> points;  // positions in `waypoints`

    bool operator==(const tRoute&) const = default;
  };
  struct tTrail {
    tString name;
    tTrailStyle style;
    bool visible = true;
    int maxPoints = 0;
    tTrailPoints track;

    bool operator==(const tTrail&) const = default;
  };

  std::vector<tWaypoint> waypoints;
  std::vector<tRoute> routes;
  std::vector<tTrail> trails;
  std::vector<tUserIcon> icons;

  bool operator==(const tUserData&) const = default;
};

/** Kinds of user data; the bits add up. */
enum tUserDataSections : int {
  kWaypointSection = 1,
  kRouteSection = 2,
  kTrailSection = 4,
  kIconSection = 8,
  kAllSections = 15,
};

/** A copy of what the store holds. Routes bring their waypoints along. */
tUserData CopyUserData(const tDataStorage& store, int sections = kAllSections);

/** How many there are of each kind. */
struct tUserDataCount {
  int waypoints = 0;
  int routes = 0;
  int trails = 0;
  int icons = 0;

  bool IsNone() const { return waypoints + routes + trails + icons == 0; }
  tUserDataCount operator+(const tUserDataCount& other) const {
    return {waypoints + other.waypoints, routes + other.routes, trails + other.trails,
            icons + other.icons};
  }
  bool operator==(const tUserDataCount&) const = default;
};

struct tAddedUserData {
  /** With anything but kStored nothing at all was added. */
  tStoreResult result = kStored;
  /** What found no free number: the store takes 1000 waypoints, 100 routes and 100 trails. */
  tUserDataCount leftOut = {};
};
/** Adds the data to those in the store, except for what is there already.
 *
 *  A waypoint is, when one with its name lies at its place, and nothing that both tell of it differs:
 *  the network passes on no comments, for example, old files hold no depths, and most lists of places
 *  no symbols. The stored one takes from the new one what it lacks. A vessel that has called is where she
 *  called from last. A route may have been turned round since; one that differs from all of its name gets a
 *  number, with which it is known again. A trail is, when all its points lie in one of its name; and when
 *  it is the longer one, it takes that one's place. */
tAddedUserData AddUserData(tDataStorage& store, const tUserData& data);
/** AddUserData has found that a stored waypoint lies elsewhere now. Told with no lock held. */
tNews<int>& WaypointMoved();
