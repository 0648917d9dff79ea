#pragma once

#include <optional>
#include <vector>

#include "core/ref.h"
#include "userdata/waypoint.h"

class tRouteTable;

/** The objects of the maps that points of a route stand for, as far as they have been looked for. */
class tRouteObjects {
 public:
  /** Empty when the point stands for none, or it is not found yet. */
  tSharedHandle Of(const tWaypoint& point) const;
  std::optional<tWaypoint> NextUnknown(const tRouteTable& route) const;
  /** Also that no map has it. */
  void Remember(const tWaypoint& point, const tSharedHandle& object);
  void Forget() { known.clear(); }

 private:
  struct tKnown {
    tMercatorPoint position;
    tString name;
    tSharedHandle object;
  };
  const tKnown* Find(const tWaypoint& point) const;

  std::vector<tKnown> known;
};
