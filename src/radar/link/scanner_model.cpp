#include "radar/link/scanner_model.h"

namespace {

constexpr int kNone = tScannerModel::kNoSteps;

constexpr struct {
  int code;
  tScannerModel model;
} kModels[] = {
    {6, {"2 kW Radome", {255, 255, 1, 3, 255, kNone}, 0.125F, 24, false, false, true}},
    {14, {"4 kW Radome", {255, 255, 8, 3, 255, 255}, 0.125F, 36, true, false, true}},
    {10, {"4 kW Open Array", {255, 255, 8, 3, 255, 255}, 0.125F, 48, true, true, true}},
};

}  // namespace

tScannerModel tScannerModel::OfCode(int code) {
  for (const auto& row : kModels) {
    if (row.code == code) return row.model;
  }
  return {};
}

float tScannerModel::NearestRange(float nauticalMiles) const {
  return maxRangeNm > 0 ? std::clamp(nauticalMiles, minRangeNm, maxRangeNm) : nauticalMiles;
}

float tScannerModel::StepRange(float nauticalMiles, bool down) const {
  const auto next = down ? std::ranges::lower_bound(kRadarRanges, nauticalMiles) - kRadarRanges - 1
                         : std::ranges::upper_bound(kRadarRanges, nauticalMiles) - kRadarRanges;
  return NearestRange(
      kRadarRanges[std::clamp<std::ptrdiff_t>(next, 0, std::ssize(kRadarRanges) - 1)]);
}

int tScannerModel::Percent(tRadarLevel level, int value) const {
  return steps[level] > 0 ? std::min(value * 100 / steps[level], 100) : 0;
}
