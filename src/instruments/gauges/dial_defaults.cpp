#include "instruments/gauges/dial_defaults.h"

#include <algorithm>

#include "n2k/data/offered.h"
#include "services/sensors/data_type.h"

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

/** Of an engine, by tTemperatureUnit and tPressureUnit. */
constexpr tScale kEngineTemperatures[] = {
    {Temperature,   0,   250,  10,   50},
    {Temperature,   0,   120,  10,   40},
    {Temperature, 250,   400,  10,   50},
};
constexpr tScale kEnginePressures[] = {
    {Pressure,      0,   200,  10,   50},
    {Pressure,      0,  7000, 500, 2000},
    {Pressure,      0,     7,   1,    2},
    {Pressure,      0,   100,   5,   20},
    {Pressure,      0,  7000, 500, 2000},
    {Pressure,      0,   700,  50,  200},
};
// clang-format on

const tScale* ScaleOf(const tDataIdent& reading, const tUnitSettings& units) {
  const int modifier = reading.datamodifier;
  if (reading.datatype == kTemperatureData &&
      (modifier == kEngineTemperature || modifier == kOilTemperature)) {
    return &kEngineTemperatures[static_cast<int>(units.temperature)];
  }
  if (reading.datatype == kPressureData &&
      (modifier == kOilPressure || modifier == kFuelPressure)) {
    return &kEnginePressures[static_cast<int>(units.pressure)];
  }
  const auto scale = std::ranges::find(kScales, DialKindOf(reading.datatype, false), &tScale::kind);
  return scale == std::end(kScales) ? nullptr : scale;
}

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

void SetDialDefaults(const tDataIdent& reading, bool isSlider, const tUnitSettings& units,
                     tDialInfo& info) {
  const tDialKind kind = DialKindOf(reading.datatype, isSlider);
  tDialInfo fresh;
  fresh.dialKind = kind;
  fresh.dialtext = info.dialtext;
  fresh.unitstext = info.unitstext;
  if (const tScale* scale = ScaleOf(reading, units)) SetScale(*scale, fresh);

  if (fresh.HasFixedScale()) {
    fresh.startAngle = 0;
    fresh.endAngle = 360;
  }
  fresh.showunits = kind != Compass && kind != Revolutions;
  if (kind == Compass && !isSlider) fresh.needletype = static_cast<int>(tNeedle::Beveled);
  if (kind == Tank) fresh.tickstyle = tTickStyle::EmptyFull;
  if (kind == Trim) fresh.colorscheme = tGaugeColours::Blue;
  if (isSlider) {
    fresh.needledir =
        static_cast<int>(kind == Trim ? tFillDirection::TopToBottom : tFillDirection::BottomToTop);
  }
  info = fresh;
}
