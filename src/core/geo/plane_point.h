#pragma once

#include <cstdint>

/** A point of a plane that is too wide for `tScreenPoint`. */
struct tPlanePoint {
  int32_t x = 0;
  int32_t y = 0;

  bool operator==(const tPlanePoint&) const = default;
};
