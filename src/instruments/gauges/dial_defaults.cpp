#include "instruments/gauges/dial_defaults.h"

#include <algorithm>

#include "n2k/data/data_types.h"
#include "userdata/data_type.h"

namespace {

using enum tDialKind;

/** The face that suits what is measured; a plain one for all others. */
struct tDialOf {
  tUnitClass unitClass;
  tDialKind kind;
};
constexpr tDialOf kDials[] = {
    {tUnitClass::Speed, Speed},
    {tUnitClass::TimeOfDay, Clock},
    {tUnitClass::Direction, Compass},
    {tUnitClass::Voltage, Voltage},
    {tUnitClass::Current, Voltage},
    {tUnitClass::Depth, Depth},
    {tUnitClass::Revolutions, Revolutions},
    {tUnitClass::Pressure, Pressure},
    {tUnitClass::Temperature, Temperature},
    {tUnitClass::FuelFlow, FuelFlow},
    {tUnitClass::Trim, Trim},
    {tUnitClass::Angle, Attitude},
    {tUnitClass::Distance, Unfit},
    {tUnitClass::PositionError, Unfit},
    {tUnitClass::Date, Unfit},
    {tUnitClass::Special, Unfit},
    {tUnitClass::None, Unfit},
};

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
    {Trim,          0,   100,   1,   20},
    {Attitude,    -45,    45,   5,   15},
};

// Where the same numbers do not suit every unit, there is a scale for each.

constexpr tScale kEngineTemperatures[] = {
    {Temperature,   0,   250,  10,   50},
    {Temperature,   0,   120,  10,   40},
    {Temperature, 250,   400,  10,   50},
};
constexpr tScale kOtherTemperatures[] = {
    {Temperature,   0,   100,   5,   25},
    {Temperature,   0,   100,   5,   25},
    {Temperature, 250,   350,   5,   25},
};

/** Of oil and fuel. */
constexpr tScale kHighPressures[] = {
    {Pressure,      0,   200,  10,   50},
    {Pressure,      0,  7000, 500, 2000},
    {Pressure,      0,     7,   1,    2},
    {Pressure,      0,   100,   5,   20},
    {Pressure,      0,  7000, 500, 2000},
    {Pressure,      0,   700,  50,  200},
};
/** Of cooling water and boost. */
constexpr tScale kLowPressures[] = {
    {Pressure,      0,    40,   2,   10},
    {Pressure,      0,  1400,  50,  200},
    {Pressure,      0,     2,   1,    1},
    {Pressure,      0,    20,   2,    4},
    {Pressure,      0,  1400,  50,  200},
    {Pressure,      0,   140,   5,   20},
};
constexpr tScale kAirPressures[] = {
    {Pressure,     27,    32,   1,    1},
    {Pressure,    940,  1060,   5,   20},
    {Pressure,      0,     2,   1,    1},
    {Pressure,     13,    16,   1,    1},
    {Pressure,    940,  1060,   5,   20},
    {Pressure,     94,   106,   1,    2},
};

constexpr tScale kFuelRates[] = {
    {FuelFlow,      0,   150,   5,   25},
    {FuelFlow,      0,    40,   1,    5},
};

// These have no better and worse half.
constexpr tScale kWindDirections = {Attitude,     0, 360, 15, 45};
constexpr tScale kRatesOfTurn =    {Revolutions, -10,  10,  1,  5};
constexpr tScale kBatteryCurrents = {Voltage,   -100, 100, 10, 50};
// clang-format on

const tScale& PressureScale(int modifier, tPressureUnit unit) {
  if (modifier == kOilPressure || modifier == kFuelPressure) return ForUnit(kHighPressures, unit);
  return modifier < kBoostPressure ? ForUnit(kAirPressures, unit) : ForUnit(kLowPressures, unit);
}

const tScale& TemperatureScale(int modifier, tTemperatureUnit unit) {
  const bool isOfEngine = modifier == kEngineTemperature || modifier == kOilTemperature;
  return isOfEngine ? ForUnit(kEngineTemperatures, unit) : ForUnit(kOtherTemperatures, unit);
}

const tScale* ScaleOf(const tDataIdent& reading, const tUnitSettings& units) {
  switch (reading.datatype) {
    case kWindDirectionData:
      return &kWindDirections;
    case kRateOfTurnData:
      return &kRatesOfTurn;
    case kBatteryCurrentData:
      return &kBatteryCurrents;
  }
  const tDialKind kind = DialKindOf(reading.datatype, false);
  if (kind == Temperature) return &TemperatureScale(reading.datamodifier, units.temperature);
  if (kind == Pressure) return &PressureScale(reading.datamodifier, units.pressure);
  if (kind == FuelFlow) return &ForUnit(kFuelRates, units.volume);
  const auto scale = std::ranges::find(kScales, kind, &tScale::kind);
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
  if (dataType == kFuelRemainingData || dataType == kVesselFuelRemainingData) return Tank;
  const tUnitClass unitClass = GetUnitClass(dataType);
  if (isSlider) return unitClass == tUnitClass::Trim ? Trim : Slider;
  const auto dial = std::ranges::find(kDials, unitClass, &tDialOf::unitClass);
  return dial == std::end(kDials) ? Plain : dial->kind;
}

void SetDialDefaults(const tDataIdent& reading, bool isSlider, const tUnitSettings& units,
                     tDialInfo& info) {
  const tDialKind kind = DialKindOf(reading.datatype, isSlider);
  tDialInfo fresh;
  fresh.dialKind = kind;
  fresh.dialtext = info.dialtext;
  fresh.unitstext = info.unitstext;
  if (const tScale* scale = ScaleOf(reading, units)) SetScale(*scale, fresh);

  const bool goesAllRound = reading.datatype == kWindDirectionData && !isSlider;
  if (fresh.HasFixedScale() || goesAllRound) {
    fresh.startAngle = 0;
    fresh.endAngle = 360;
  }
  fresh.showunits = kind != Compass && (kind != Revolutions || reading.datatype == kRateOfTurnData);
  if (kind == Compass && !isSlider) fresh.needletype = static_cast<int>(tNeedle::Beveled);
  if (kind == Tank) fresh.tickstyle = tTickStyle::EmptyFull;
  if (kind == Trim) fresh.colorscheme = tGaugeColours::Blue;
  if (isSlider) {
    fresh.needledir =
        static_cast<int>(kind == Trim ? tFillDirection::TopToBottom : tFillDirection::BottomToTop);
  }
  info = fresh;
}
