#include "instruments/gauges/dial_defaults.h"

#include <algorithm>

#include "n2k/data/offered.h"

namespace {

using enum tDialKind;

struct tScale {
  tDialKind kind;
  int minValue, maxValue, minorStep, majorStep;
  /** Minor and major, the lower ones and then the upper ones. */
  std::array<tGaugeZone, 4> zones = {};
};

// clang-format off
constexpr tScale kScales[] = {
    {Speed,         0,    60,   2,   20},
    {Clock,         0, 12000, 200, 1000},
    {Compass,       0,   360,   5,   45},
    {Voltage,      10,    18,   1,    2, {{{true, 11, 12}, {true, 10, 11}, {true, 16, 17}, {true, 17, 28}}}},
    {Depth,         0,   100,   5,   20, {{{true, 5, 10}, {true, 0, 5}, {false, 90, 95}, {false, 95, 100}}}},
    {Revolutions,   0,  6000, 200, 1000, {{{true, 4000, 5000}, {true, 5000, 6000}}}},
    {Tank,          0,   100,   5,   25, {{{true, 10, 25}, {true, 0, 10}}}},
    {Pressure,      0,    20,   2,    4},
    {Temperature,   0,   100,   5,   25},
    {FuelFlow,      0,    40,   1,    5},
    {Trim,          0,   100,   1,   20},
    {Attitude,    -45,    45,   5,   15},
};
// clang-format on

void SetScale(const tScale& scale, tDialInfo& info) {
  info.minValue = scale.minValue;
  info.maxValue = scale.maxValue;
  info.minorStep = scale.minorStep;
  info.majorStep = scale.majorStep;
  const auto& z = scale.zones;
  info.zones = {{{z[0].shown}, z[0], z[1], {z[2].shown}, z[2], z[3]}};
}

}  // namespace

tDialKind DialKindOf(int dataType, bool isSlider) {
  return static_cast<tDialKind>(GetDialKind(isSlider ? 2 : 1, dataType));
}

void SetDialDefaults(tDialKind kind, bool isSlider, tDialInfo& info) {
  tDialInfo fresh;
  fresh.dialKind = kind;
  fresh.dialtext = info.dialtext;
  fresh.unitstext = info.unitstext;
  const auto scale = std::ranges::find(kScales, kind, &tScale::kind);
  if (scale != std::end(kScales)) SetScale(*scale, fresh);

  if (fresh.HasFixedScale()) {
    fresh.startAngle = 0;
    fresh.endAngle = 360;
  }
  fresh.showunits = kind != Compass && kind != Revolutions;
  if (kind == Compass && !isSlider) fresh.needletype = static_cast<int>(tNeedle::Beveled);
  if (kind == Tank) fresh.tickstyle = tTickStyle::EmptyFull;
  if (kind == Trim) fresh.colorscheme = tGaugeColours::Blue;
  if (isSlider && (kind == Tank || kind == Trim)) {
    fresh.needledir = static_cast<int>(tFillDirection::TopToBottom);
  }
  if (isSlider && kind == Slider) fresh.needledir = static_cast<int>(tFillDirection::BottomToTop);
  info = fresh;
}
