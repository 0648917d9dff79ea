#include "nav/navigator/arrival_times.h"

#include <algorithm>
#include <cmath>

namespace {

tArrival ArrivalIn(int seconds, const tGpsTime& now) {
  return {seconds, tDateTime(now.utc.ToSeconds() + seconds),
          tDateTime(now.local.ToSeconds() + seconds)};
}

int SecondsFor(double distance, double knots) {
  const double seconds = std::round(distance / knots * 3600);
  const bool isNumber = knots > 0 && seconds >= 0;
  return isNumber ? static_cast<int>(std::min<double>(seconds, tArrival::kLongest))
                  : tArrival::kLongest;
}

}  // namespace

tArrivalTimes ArrivalTimes(const tNavData& data, const tGpsTime& now) {
  return {ArrivalIn(std::min(data.timeToGo, tArrival::kLongest), now),
          ArrivalIn(SecondsFor(data.routeDistance, data.vmg), now)};
}
