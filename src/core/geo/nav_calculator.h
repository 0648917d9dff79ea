#pragma once

#include <cstdint>
#include <limits>

#include "core/geo/lat_lon.h"

/**
 * Steers along a great circle. The caller sets the position, speed and course of each fix and the
 * target once, then asks for everything with `Update` or for single values. Angles are radians,
 * true, clockwise from north; distances nautical miles; speeds knots.
 */
class tNavCalculator {
 public:
  static constexpr int32_t kUnknownTime = std::numeric_limits<int32_t>::max();

  tLatLon position;
  double speed = 0;
  double course = 0;

  double distance = 0;
  double bearing = 0;
  double backBearing = 0;
  /** Course of the leg abeam of the position: what to steer when on it. */
  double desiredTrack = 0;
  /** Positive to the right of the leg. */
  double crossTrackError = 0;
  /** Left to run along the leg; negative beyond the destination. */
  double alongTrack = 0;
  double vmg = 0;
  /** Seconds, or `kUnknownTime`, also when it would be more than a lifetime. */
  int32_t timeToGo = kUnknownTime;

  tLatLon legStart;
  tLatLon destination;

  void SetDestination(const tLatLon& to);
  void SetLeg(const tLatLon& from, const tLatLon& to);

  /** After a change of `position`: the next question takes it up. `UpdatePositionTerms` does so
   * now. */
  void Invalidate() { termsValid = false; }
  void UpdatePositionTerms();

  void UpdateDistance();
  void UpdateBearing();
  void UpdateBackBearing();
  /** Uses `distance` and `backBearing`. */
  void UpdateAlongTrack();
  /** Uses `alongTrack`. */
  void UpdateDesiredTrack();

  /** Takes the position up and renews every value. */
  void Update();

  /** Of the position's latitude, for callers that sift many places by rough distance. */
  double sinLat = 0;
  double cosLat = 1;

 private:
  void NeedTerms() {
    if (!termsValid) UpdatePositionTerms();
  }
  double AngleOffLeg() const { return reverseLegCourse - backBearing; }

  double sinDestLat = 0;
  double cosDestLat = 1;
  double sinDeltaLon = 0;
  double cosDeltaLon = 1;
  double reverseLegCourse = 0;
  bool termsValid = false;
};
