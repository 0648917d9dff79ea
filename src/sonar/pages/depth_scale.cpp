#include "sonar/pages/depth_scale.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/unit_settings.h"
#include "userdata/settings/water_sensors.h"

namespace {

constexpr tTicks kTicks[] = {{0.1, 0.02}, {0.2, 0.05}, {0.5, 0.1},   {1, 0.2},
                             {2, 0.5},    {5, 1},      {10, 2},      {20, 5},
                             {50, 10},    {100, 20},   {200, 50},    {500, 100},
                             {1000, 200}, {2000, 500}, {5000, 1000}, {10000, 2000}};

}  // namespace

tDepthScale tDepthScale::Of(const tSonarRange& range) {
  tDepthScale scale{kUnitSettings.Load().Depth().factor, kSonarCalibration.Load().keelOffset};
  scale.top = scale.Shown(range.upperLimit);
  scale.span = scale.Shown(ShownLowerLimit(range.upperLimit, range.lowerLimit)) - scale.top;
  return scale;
}

tTicks tTicks::Apart(double least) {
  return *std::ranges::lower_bound(kTicks, std::end(kTicks) - 1, least, {}, &tTicks::major);
}

tString tTicks::Label(double depth) const { return DecimalText(depth, major < 1 ? 1 : 0); }

tString LimitText(double depth) {
  const bool isWhole = std::abs(depth - std::round(depth)) < 0.09 || depth >= 100;
  return isWhole ? IntText(RoundToInt32(depth)) : DecimalText(depth, 1);
}
