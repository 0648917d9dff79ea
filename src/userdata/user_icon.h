#pragma once

#include <cstdint>

#include "core/geo/mercator.h"

/** A mark without a name that the user put on the map. */
struct tUserIcon {
  tMercatorPoint position;
  std::int32_t symbol = 0;  // as a waypoint's

  bool operator==(const tUserIcon&) const = default;

  void Fields(auto& record) { record.Int32(position.y, position.x, symbol); }
};
