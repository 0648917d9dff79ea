#pragma once

#include <optional>

#include "graphics/rect.h"
#include "radar/radar_settings.h"

/** Of the picture's labels and readouts. */
constexpr int kRadarFont = 20;

/** Where the picture lies on the screen. Bearings are degrees clockwise from the top. */
struct tRadarPlan {
  tScreenPoint centre;
  int radius = 0;
  tScreenPoint boat;  // inside the circle

  /** The largest that leaves room for the labels of the bearing scale. */
  static tRadarPlan In(const tRect& box, const tRadarRange& range);

  bool Contains(tScreenPoint point) const;
  /** How far a line runs from a point until it leaves the circle: negative when the circle lies
   *  behind, nothing when the line misses it. */
  std::optional<double> ToRim(tScreenPoint from, double bearing) const;

  bool operator==(const tRadarPlan&) const = default;
};

tScreenPoint Towards(tScreenPoint from, double bearing, double pixels);
