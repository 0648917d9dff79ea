#pragma once

#include <cstdint>

#include "core/date_time.h"
#include "nav/navigation/nav_data.h"

struct tArrival {
  static constexpr int kLongest = 360000;  // also when the boat gets no nearer

  int secondsToGo = 0;
  tDateTime utc;
  tDateTime local;
};

/** When the boat will be at the end of its leg, and of its route. */
struct tArrivalTimes {
  tArrival leg;
  tArrival route;
};

tArrivalTimes ArrivalTimes(const tNavData& data, std::int32_t utc);
