#include "userdata/settings/sonar_chart.h"

#include <algorithm>
#include <cmath>

#include "kernel/host/device_model.h"

namespace {

/** What is no number becomes `otherwise`. */
float Within(float value, float low, float high, float otherwise) {
  return std::isnan(value) ? otherwise : std::clamp(value, low, high);
}

}  // namespace

tSonarFeatures tSonarFeatures::First() {
  const bool symbols =
      GetModelSonarOption() != tSonarOption::DualFrequency && GetProductBrand() != tBrand::Velmarix;
  return {.fishSymbols = symbols, .fishDepths = symbols};
}

void tSonarFilters::Mend() {
  noiseRejection = std::clamp(noiseRejection, 0, kHighestLevel);
  surfaceClarity = std::clamp(surfaceClarity, 0, kHighestLevel);
}

void tSonarRange::Mend() {
  chartSpeed = std::clamp(chartSpeed, 0, kFastestChart);
  pingSpeed = Within(pingSpeed, -1, 1, 0);
  upperLimit = Within(upperLimit, 0, kDeepest - kLeastSpan, 0);
  lowerLimit = Within(lowerLimit, upperLimit + kLeastSpan, kDeepest, kDeepest);
}
