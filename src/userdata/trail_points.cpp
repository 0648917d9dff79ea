#include "userdata/trail_points.h"

#include <algorithm>

#include "core/kernel_lock.h"

bool LiesIn(const tTrailPoints& trail, const tTrailPoints& other, bool mayLackFirst) {
  const auto& part = trail.points;
  const auto& all = other.points;
  for (auto end = all.end(); end != all.begin(); --end) {
    KernelSafePoint();
    const auto same = std::min(end - all.begin(), std::ssize(part));
    if (!std::equal(end - same, end, part.end() - same)) continue;
    // In one place alone, such as the berth, many ways begin and end.
    const bool isWay = std::adjacent_find(end - same, end, std::not_equal_to()) != end;
    if (same == std::ssize(part) || (mayLackFirst && isWay)) return true;
  }
  return part.empty();
}
