#include "n2k/data/value_units.h"

#include <cmath>

#include "core/geo/angle.h"
#include "core/text/translate.h"
#include "n2k/data/data_types.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "ui/toolkit/page_layout_settings.h"

namespace {

constexpr double kShortBelowMiles = 0.1;
constexpr double kMilesPerFoot = 0.00016457883369381117;
constexpr double kPsiPerInchOfMercury = 0.49115406962894786;
constexpr double kDegreesASecondPerRpm = 6;

tShownUnit UnitOf(const tMeasure& measure, tLanguage language) {
  return {measure.factor, Tr(measure.name, language), measure.zero};
}

tShownUnit DistanceUnit(double miles, const tValueStyle& style) {
  if (std::abs(miles) >= kShortBelowMiles || style.isForPilots) {
    return UnitOf(style.units.Distance(), style.language);
  }
  const tMeasure& measure = style.units.ShortDistance();
  return {std::round(measure.factor), Tr(measure.name, style.language), 0, true};
}

tShownUnit EconomyUnit(const tUnitSettings& units, tLanguage language) {
  const bool isMpg =
      units.distance == tDistanceUnit::Statute && units.volume == tVolumeUnit::Gallons;
  return {units.Distance().factor / units.Volume().factor,
          isMpg ? Tr("mpg", language)
                : Tr(units.Distance().name, language) + "/" + Tr(units.Volume().name, language)};
}

double Direction(const tDataValue& direction, const tValueStyle& style) {
  double radians = direction.value;
  if (direction.isMagnetic) radians += style.variation;
  if (style.units.heading == tHeadingReference::Magnetic) radians -= style.variation;
  return radians - kTwoPi * std::floor(radians / kTwoPi);
}

}  // namespace

tValueStyle tValueStyle::OfUser() {
  const tPageLayoutSettings::tUse use = kPageLayoutSettings.Load().use;
  tValueStyle style{.units = kUnitSettings.Load(),
                    .formats = kDateTimeFormats.Load(),
                    .namesReference = use != tPageLayoutSettings::kDirectionsOnly,
                    .isForPilots = use == tPageLayoutSettings::kAviation};
  const auto guard = Guard();
  style.variation = Present().variation;
  return style;
}

tShownUnit ShownUnit(const tDataValue& value, const tValueStyle& style) {
  using enum tUnitClass;
  const tUnitSettings& units = style.units;
  const auto in = [&](const tMeasure& measure, double perBaseUnit = 1) {
    return UnitOf({measure.factor * perBaseUnit, measure.name, measure.zero}, style.language);
  };
  const bool isMagnetic = units.heading == tHeadingReference::Magnetic;
  const bool wantsDegrees = units.anglesInDegrees != 0;

  // clang-format off
  switch (GetUnitClass(value.ident.datatype)) {
    case Distance:      return DistanceUnit(value.value, style);
    case PositionError: return in(units.ShortDistance(), kMilesPerFoot);
    case Altitude:      return in(units.Altitude());
    case Direction:     return in({kDegreesPerRadian, isMagnetic ? "mag" : "true"});
    case Pressure:      return in(units.Pressure(), 1 / kPsiPerInchOfMercury);
    case Speed:         return in(units.Speed());
    case Temperature:   return in(units.Temperature());
    case Voltage:       return in({0.01, "V"});
    case Depth:         return in(units.Depth());
    case Volume:        return in(units.Volume());
    case FuelFlow:      return in(units.FuelFlow());
    case Current:       return in({1, "Amps"});
    case Economy:       return EconomyUnit(units, style.language);
    case Angle:         return {wantsDegrees ? kDegreesPerRadian : 1};
    case Percent:
    case Trim:          return {1, "%"};
    case Revolutions:
      if (value.ident.datatype == kRateOfTurnData) return in({kDegreesASecondPerRpm, "deg/s"});
      return {};
    default:            return {};
  }
  // clang-format on
}

void ConvertToUserUnits(tDataValue& value, const tValueStyle& style) {
  if (value.Has(tDataIdent::kConverted)) return;
  const tShownUnit unit = ShownUnit(value, style);
  if (GetUnitClass(value.ident.datatype) == tUnitClass::Direction) {
    value.value = Direction(value, style);
  }
  value.value = value.value * unit.factor + unit.zero;
  value.SetFlag(tDataIdent::kConverted, true);
}
