#pragma once

#include <cstdint>
#include <optional>

#include "core/geo/mercator.h"

/** Speed and course of the boat by the places where she has been, for receivers that tell neither. */
class tMadeGood {
 public:
  void Add(const tLatLon& place, std::int64_t nowMs);
  /** What a receiver has told there; without a new word it holds for the next metres. */
  void Learn(const tLatLon& place, std::int64_t nowMs, double toldKnots, double toldCourse);

  double knots = 0;
  /** Radians. Stays while the boat lies still, or swings at anchor. */
  double course = 0;

 private:
  struct tMoment {
    tMercatorPoint place;
    std::int64_t ms;
  };
  std::optional<tMoment> from;
};
