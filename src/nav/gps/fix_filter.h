#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "core/geo/mercator.h"
#include "core/geo/running_average.h"
#include "nav/gps/course_smoother.h"
#include "nav/gps/gps_fix.h"
#include "nav/gps/made_good.h"
#include "nav/gps/rate_meter.h"

/** What every fix goes through before the unit believes it, wherever it comes from. */
class tFixFilter {
 public:
  /** After the unit was switched on: the boat lies as she did then. */
  void Resume(double lastCourse);
  /** Course and speed of a receiver: steady, and 0 for a boat that lies still. */
  void Steady(tGpsFix& fix, std::int64_t nowMs);
  /** How the boat turns and climbs, by the fixes before. */
  void AddRates(tGpsFix& fix, std::int64_t nowMs);
  /** Withdraws a fix that lies too far from the one before to be true; the next one is measured by
   *  it. A simulated boat and the real one say nothing of each other. Averages the position's error,
   *  given in metres, or 0 when nobody knows it. */
  void Judge(tGpsFix& fix, double errorMetres);
  /** A fix that the unit tells. `source` is who said it, by any number. */
  void Remember(const tGpsFix& fix, int source, std::int64_t nowMs);
  /** Whether the unit has told this one already: another instrument may send it back. Taken for new,
   *  it would throw the boat back by a second, and outlive the receiver. From its own source it is the last
   *  one again, once that is too old for a receiver that is just slow. */
  bool IsEcho(const tGpsFix& fix, int source, std::int64_t nowMs) const;
  /** Of the last one that was told. */
  std::int32_t LastUtc() const { return told[newest].utc; }

  tCourseSmoother course;

 private:
  tMadeGood madeGood;
  tRateMeter turn{2, 1000 * kDegreesPerRadian, kTwoPi};
  tRateMeter climb{14, 60000};
  tRunningAverage error{15};
  std::optional<tMercatorPoint> last;
  bool isLastSimulated = false;
  struct tTold {
    std::int32_t utc = 0;
    tLatLon position;
    int source = 0;
    std::int64_t newMs = 0;

    bool Is(const tGpsFix& fix) const;
  };
  /** When the boat was where. Some receivers tell it ten times a second. */
  std::array<tTold, 64> told;
  std::size_t newest = 0;
};
