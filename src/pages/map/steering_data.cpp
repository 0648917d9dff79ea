#include "pages/map/steering_data.h"

#include <algorithm>
#include <cmath>

#include "core/geo/rounding.h"
#include "core/lengths.h"
#include "core/text/number_text.h"
#include "nav/present.h"
#include "pages/map/map_picture.h"

namespace {

constexpr double kLimits[] = {0.01, 0.02, 0.03, 0.04, 0.05, 0.06, 0.08, 0.1, 0.15, 0.2, 0.3, 0.4,
                              0.5,  0.6,  0.8,  1,    1.5,  2,    3,    4,   5,    6,   8,   9};
/** A limit that has been through another unit is still the same one. */
constexpr double kPlay = 0.005;

}  // namespace

tSteeringData::tSteeringData(const tPresent& present, double limit, int width,
                             const tUnitSettings& units) {
  const tNavData& nav = present.nav;
  const double course = nav.fix.course;
  if (!(limit > 0)) limit = units.Distance().Stored(kLimits[0]);
  const double span = 4 * limit;

  const bool isMagnetic = units.heading == tHeadingReference::Magnetic;
  ringDegrees = CompassDegrees(course - (isMagnetic ? present.variation : 0));
  limitText = DecimalText(units.Distance().Shown(limit), 2);
  limitText.Truncate(4);

  if (present.hasLeg) {
    const double furthest = width * 2 / 3.0;
    leg = tLeg{nav.bearing - course, nav.desiredTrack - course,
               std::clamp(-nav.crossTrackError * width / span, -furthest, furthest), std::nullopt};
    if (std::abs(nav.distance) <= span) leg->toDestination = nav.distance * width / span;
  }

  constexpr double kWidest = kMercatorPeriod / 6;
  tMapAim aim;
  aim.centre = tMercatorPoint(nav.fix.Position());
  const double worldWidth = span * kMetresPerNauticalMile / std::cos(nav.fix.latitude);
  if (!IsOnMap(aim.centre) || worldWidth > kWidest) return;
  aim.anchor = {width / 2, width / 2};
  aim.worldWidth = RoundToInt32(worldWidth);
  aim.rotation = CompassDegrees(course);
  view = aim.View({width, width}, {width, width}, {});
}

std::optional<double> NarrowerLimit(double limit) {
  const auto* next = std::ranges::lower_bound(kLimits, limit - kPlay);
  return next == kLimits ? std::nullopt : std::optional(next[-1]);
}

std::optional<double> WiderLimit(double limit) {
  const auto* next = std::ranges::upper_bound(kLimits, limit + kPlay);
  return next == std::end(kLimits) ? std::nullopt : std::optional(*next);
}
