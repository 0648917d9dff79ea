#include "instruments/overlays/scale_units.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "instruments/gauges/dial_defaults.h"
#include "n2k/data/value_units.h"

namespace {

struct tSteps {
  int major, minor;
};
constexpr tSteps kSteps[] = {{1, 1},     {2, 1},      {5, 1},      {10, 2},      {20, 5},
                             {25, 5},    {50, 10},    {100, 20},   {200, 50},    {250, 50},
                             {500, 100}, {1000, 200}, {2000, 500}, {5000, 1000}, {10000, 2000}};
constexpr int kMostMajorSteps = 6;

tShownUnit UnitOf(const tOverlay& box, const tUnitSettings& units, tLanguage language = gLanguage) {
  if (box.dial.dialKind == tDialKind::Tank) return {1, "%"};
  tDataValue reading;
  reading.ident = box.source.data;
  reading.value = 1;  // a distance of that many miles has the long unit
  tValueStyle style;
  style.units = units;
  style.language = language;
  return ShownUnit(reading, style);
}

auto ScaleOf(const tDialInfo& dial) {
  return std::tuple(dial.minValue, dial.maxValue, dial.minorStep, dial.majorStep);
}

void SetRoundScale(tDialInfo& dial, double lowest, double highest) {
  const auto fits = [&](int major) { return highest - lowest <= major * kMostMajorSteps; };
  const auto* steps = std::ranges::find_if(kSteps, fits, &tSteps::major);
  if (steps == std::end(kSteps)) --steps;
  // It ends at a figure where one is near, else at a tick.
  const auto rounded = [&](double value) {
    constexpr double kFurthest = 1e6;
    value = std::clamp(value, -kFurthest, kFurthest);
    const auto nearest = [&](int step) {
      return static_cast<int>(std::round(value / step)) * step;
    };
    const int figure = nearest(steps->major);
    return std::abs(figure - value) <= steps->minor ? figure : nearest(steps->minor);
  };
  dial.minValue = rounded(lowest);
  dial.maxValue = std::max(rounded(highest), dial.minValue + steps->minor);
  dial.minorStep = steps->minor;
  dial.majorStep = steps->major;
}

}  // namespace

void ConvertScale(tOverlay& box, const tUnitSettings& from, const tUnitSettings& to) {
  const tShownUnit was = UnitOf(box, from), now = UnitOf(box, to);
  if (!box.IsGauge() || (was.factor == now.factor && was.zero == now.zero)) return;
  const double ratio = now.factor / was.factor;
  const auto converted = [&](int value) { return (value - was.zero) * ratio + now.zero; };

  const tDialInfo old = box.dial;
  tDialInfo& dial = box.dial;
  SetRoundScale(dial, converted(old.minValue), converted(old.maxValue));
  tDialInfo first, next;
  SetDialDefaults(box.source.data, false, from, first);
  SetDialDefaults(box.source.data, false, to, next);
  const bool isNew = ScaleOf(old) == ScaleOf(first) && ScaleOf(first) != ScaleOf(next);
  const bool endsLikeNew = dial.minValue == next.minValue && dial.maxValue == next.maxValue;
  if (isNew || endsLikeNew) {
    std::tie(dial.minValue, dial.maxValue, dial.minorStep, dial.majorStep) = ScaleOf(next);
  }

  // Rounding goes outwards, but for half of the finer unit: what comes back from a coarse unit then
  // finds its number again.
  const double slack = std::min(ratio, 1.0) / 2;
  for (int i = 0; tGaugeZone & zone : dial.zones) {
    const bool isUpper = i++ >= kUpperNormalZone;
    for (int* end : {&zone.start, &zone.end}) {
      const double exact = std::clamp<double>(converted(*end), dial.minValue, dial.maxValue);
      *end = *end <= old.minValue ? dial.minValue
             : *end >= old.maxValue
                 ? dial.maxValue
                 : static_cast<int>(isUpper ? std::floor(exact + slack) : std::ceil(exact - slack));
    }
    if (zone.shown && zone.start == zone.end) zone.end < dial.maxValue ? ++zone.end : --zone.start;
  }
}

tString ScaleUnitName(const tOverlay& box, const tUnitSettings& units) {
  return UnitOf(box, units, tLanguage::English).name;
}

std::optional<tUnitSettings> UnitsOfScale(const tOverlay& box) {
  constexpr int kDistances = static_cast<int>(tDistanceUnit::Count);
  constexpr int kVolumes = static_cast<int>(tVolumeUnit::Count);
  constexpr int kPressures = static_cast<int>(tPressureUnit::Count);
  const auto choose = []<class T>(T& unit, int i) {
    unit = static_cast<T>(i % static_cast<int>(T::Count));
  };
  for (int i = 0; i < std::max(kPressures, kDistances * kVolumes); ++i) {
    tUnitSettings units;
    choose(units.distance, i);
    choose(units.temperature, i);
    choose(units.depth, i);
    choose(units.altitude, i);
    choose(units.pressure, i);
    choose(units.volume, i / kDistances);  // an economy has a distance and a volume
    if (UnitOf(box, units).name == box.dial.unitstext) return units;
  }
  return std::nullopt;
}
