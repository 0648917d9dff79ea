#include "nav/navigator/arrival_times.h"

#include <algorithm>
#include <cmath>

#include "nav/gps/gps.h"

namespace {

tArrival ArrivalIn(int seconds, std::int32_t utc) {
  const std::int32_t then = utc + seconds;
  return {seconds, tDateTime(then), tDateTime(GPS().LocalAt(then))};
}

int SecondsFor(double distance, double knots) {
  const double seconds = std::round(distance / knots * 3600);
  const bool isNumber = knots > 0 && seconds >= 0;
  return isNumber ? static_cast<int>(std::min<double>(seconds, tArrival::kLongest))
                  : tArrival::kLongest;
}

}  // namespace

tArrivalTimes ArrivalTimes(const tNavData& data, std::int32_t utc) {
  return {ArrivalIn(std::min(data.timeToGo, tArrival::kLongest), utc),
          ArrivalIn(SecondsFor(data.routeDistance, data.vmg), utc)};
}
