#pragma once

#include <optional>

#include "core/geo/view_transform.h"
#include "core/unit_settings.h"
#include "pages/map/boat.h"

struct tPresent;

/** What the steering page shows at one moment. The boat lies in the middle and heads up; the picture
 *  is four times as wide as the boat may stray to either side. */
struct tSteeringData {
  tSteeringData() = default;
  /** `limit`: of the off-course alarm, in nautical miles. `width`: of the picture, in pixels. */
  tSteeringData(const tPresent& present, double limit, int width, const tUnitSettings& units);

  struct tLeg {
    /** Radians clockwise from the top. */
    double bearing = 0, track = 0;
    /** Pixels from the boat to the leg, which lies to starboard when they are positive. */
    double toTrack = 0;
    /** Pixels along the leg; nothing when the destination is far off. */
    std::optional<double> toDestination;
  };
  std::optional<tLeg> leg;
  int ringDegrees = 0;  // at the top, by the compass that the user goes by
  tString limitText;
  /** Of the map under the ring; nothing near the poles. */
  std::optional<tViewTransform> view;
};

/** The next narrower or wider limit, in the user's unit; nothing when there is none. */
std::optional<double> NarrowerLimit(double limit);
std::optional<double> WiderLimit(double limit);
