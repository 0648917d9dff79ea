#include "userdata/trail_points.h"

#include <algorithm>

#include "core/kernel_lock.h"

bool LiesIn(const tTrailPoints& trail, const tTrailPoints& other, bool mayLackFirst) {
  const auto& part = trail.points;
  const auto& all = other.points;
  for (auto end = all.end(); end != all.begin(); --end) {
    KernelSafePoint();
    const auto same = std::min(end - all.begin(), std::ssize(part));
    const bool isEnough = same == std::ssize(part) || (mayLackFirst && same > 1);
    if (isEnough && std::equal(end - same, end, part.end() - same)) return true;
  }
  return part.empty();
}
