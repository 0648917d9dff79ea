#pragma once

#include <cstdint>
#include <optional>

#include "core/geo/mercator.h"

/** Speed and course of the boat by the places where she has been, for receivers that tell neither. */
class tMadeGood {
 public:
  void Add(const tLatLon& place, std::int64_t nowMs);

  double knots = 0;
  /** Radians. Stays while the boat lies still. */
  double course = 0;

 private:
  struct tMoment {
    tMercatorPoint place;
    std::int64_t ms;
  };
  std::optional<tMoment> from;
};
