#pragma once

#include "radar/radar_target.h"
#include "services/sensors/radar_events.h"

/** The echoes that are followed from sweep to sweep, in no order. Its owner guards it. */
class tTargetList {
 public:
  static constexpr std::size_t kMostTargets = 50;

  const std::vector<tRadarTarget>& All() const { return targets; }
  /** Both do nothing for a key that no target has. */
  void Update(const tRadarTargetLabel& label);
  void Delete(std::int32_t key);

  /** Each echo of a spoke moves the first target within a mile of it, or becomes one. The spoke's
   *  angle is its true bearing here. */
  void Acquire(const tLatLon& boat, const tRadarSpoke& spoke);
  /** Those go that have been missed too often. */
  void EndSweep();

 private:
  void Follow(const tLatLon& echo);

  std::vector<tRadarTarget> targets;
  std::int32_t nextKey = 0;
};
