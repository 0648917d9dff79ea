#include "n2k/data/value_text.h"

#include <cmath>
#include <span>

#include "core/geo/angle.h"
#include "core/geo/position_format.h"
#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "n2k/data/catalogue.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/radar_control.h"
#include "ui/toolkit/bearing_text.h"
#include "userdata/settings/nav_destination.h"

namespace {

using enum tUnitClass;

constexpr const char* kAngleReferences[] = {"True", "Magnetic", "Apparent", "Relative"};
constexpr const char* kGears[] = {"Forward##gear", "Neutral", "Reverse##gear"};

/** Writes the texts of one reading. */
class tValueWriter {
 public:
  tValueWriter(const tDeviceDataIdent& item, const tValueStyle& style, const tValueOptions& options)
      : style(style),
        options(options),
        category(GetDataCategory(item)),
        reading(GetDataValue(item)) {
    const tShownUnit unit = ShownUnit(reading, style);
    text.unit = unit.name;
    text.isShortUnit = unit.isShort;
    text.isInvalid = !reading.IsValid();
    ConvertToUserUnits(reading, style);
  }

  tFormattedValue Write() {
    WriteValue();
    if (text.isInvalid && !hasPlaceholder && !options.showInvalid) {
      text.value.Clear();
      text.isShown = false;
    }
    return text;
  }

 private:
  int Type() const { return reading.ident.datatype; }
  /** The reading tells of the way to a destination. */
  bool IsOfWay() const {
    const bool isOfTrip = Type() == kSpeedData && reading.ident.datamodifier != kClosingSpeed;
    return (category == tDataCategory::Navigation && !isOfTrip) || category == tDataCategory::Route;
  }
  bool LacksDestination() const {
    if (!IsOfWay()) return false;
    const auto guard = Guard();
    return !Present().hasLeg;
  }
  /** There is nothing to write, not even an old figure. */
  bool IsBlank() const { return !reading.hasValue || LacksDestination(); }
  void Placeholder(const tString& dashes) {
    text.value = dashes;
    hasPlaceholder = true;
  }

  void WriteValue() {
    switch (GetUnitClass(Type())) {
      case Direction:
        return WriteDirection();
      case TimeOfDay:
      case Duration:
        return WriteTime();
      case Date:
        text.kind = tFormattedValue::Text;
        text.value = FormatDate(Moment(), style.formats.date, true);
        return;
      case Special:
        text.kind = tFormattedValue::Text;
        return WriteWords();
      case None:
        return;
      default:
        return WriteNumber();
    }
  }

  void WriteNumber() {
    // Few receivers tell their error, and none is without.
    const bool lacksError = Type() == kPositionErrorData && reading.value == 0;
    if (IsBlank() || lacksError) return Placeholder("---");
    if (Type() == kOffCourseData && options.isDataBox) {
      text.unit += " ";
      text.unit += DirectionLetter(reading.value > 0 ? tDirection::Right : tDirection::Left);
      reading.value = std::abs(reading.value);
    }
    const tUnitClass unitClass = GetUnitClass(Type());
    auto [digits, decimals] = GetDataFormat(reading);
    if (text.isShortUnit) decimals = 0;
    if (unitClass == Pressure && style.units.pressure == tPressureUnit::Millibars) decimals = 1;
    // A sign takes the place of a digit only where the number is still right then.
    if (reading.value <= 1 - std::pow(10, digits - 1)) ++digits;
    text.value = FormatDoubleFitted(reading.value, digits, decimals);
    if (unitClass == Angle) text.value += "°";
    if (unitClass == Hours) text.kind = tFormattedValue::Time;
  }

  void WriteDirection() {
    if (!style.namesReference) text.unit.Clear();
    if (IsBlank()) return Placeholder("---°");
    text.value = FormatBearing(reading.value * kRadiansPerDegree, style.isForPilots);
  }

  tDateTime Moment() const { return tDateTime(TruncateToInt32(reading.value)); }

  void WriteTime() {
    text.kind = tFormattedValue::Time;
    if (IsBlank()) return Placeholder("--:--");
    if (IsOfWay() && SecondsToGo() >= tArrival::kLongest) return Placeholder("99:99");
    if (GetUnitClass(Type()) == Duration) {
      text.value = FormatTime(Moment(), tTimeFormat::Elapsed, true);
      if (text.value.FindString("0:") == 0) text.value.Delete(0, 1);
      return;
    }
    if (text.isInvalid && category != tDataCategory::Clock && !IsOfWay()) {
      return Placeholder("--:--");
    }
    const bool isUtc =
        Type() == kUtcArrivalData || Type() == kTotalUtcArrivalData || Type() == kUtcTimeData;
    text.value = FormatTime(Moment(), isUtc ? tTimeFormat::Hours24 : style.formats.time, true);
  }

  double SecondsToGo() const {
    const int type = Type() < kTotalArrivalData ? kTravelTimeData : kTotalTravelData;
    return GetDataValue({{}, DataIdent(type)}).value;
  }

  void WriteWords() {
    switch (Type()) {
      case kCdiData:
      case kDestinationData:
        return WriteDestination();
      case kRadarStatusData:
        return WriteRadarState();
      case kAngleReferenceData:
        return Choose(kAngleReferences, RoundToInt32(reading.value));
      case kGearData:
        return Choose(kGears, RoundToInt32(reading.value));
    }
  }

  void WriteRadarState() {
    const tRadarState radar = RadarControl().GetState();
    text.isInvalid = false;
    if (radar == tRadarState::Lost) return Placeholder("---");
    text.value = Tr(RadarStateText(radar));
  }

  void Choose(std::span<const char* const> words, int index) {
    if (IsBlank()) return Placeholder("---");
    const bool isKnown = index >= 0 && index < std::ssize(words);
    text.value = Tr(isKnown ? words[static_cast<std::size_t>(index)] : "Unknown");
  }

  void WriteDestination() {
    const bool lacksDestination = LacksDestination();
    const bool isAhead = lacksDestination || reading.value > 0;
    const char* caption = options.compact ? "DTN" : isAhead ? "Going To" : "Going From";
    text.caption = Tr("%s:", {Tr(caption)});
    if (lacksDestination) return Placeholder("---");
    text.value = ShownName(kNavDestination.Load().name);
  }

  const tValueStyle& style;
  const tValueOptions& options;
  const tDataCategory category;
  tDataValue reading;
  tFormattedValue text;
  bool hasPlaceholder = false;
};

}  // namespace

tFormattedValue FormatDataValue(const tDeviceDataIdent& item, const tValueStyle& style,
                                const tValueOptions& options) {
  return tValueWriter(item, style, options).Write();
}

tFormattedPosition FormatPositionValue(const tDeviceIdent& source, const tPositionFormat& format,
                                       bool showInvalid) {
  const tDataPosition where = GetDataPosition(source);
  tFormattedPosition shown;
  shown.text.kind = tFormattedValue::Text;
  shown.text.isInvalid = !where.isValid;
  shown.text.isShown = where.isValid || showInvalid;
  if (!shown.text.isShown) return shown;
  shown.lines = format.FormatPositionTwoLines(where.position);
  shown.text.value = shown.lines[0];
  if (!shown.lines[1].IsEmpty()) shown.text.value += " " + shown.lines[1];
  return shown;
}

tDataFormat GetDataFormat(const tDataValue& converted) {
  const int type = converted.ident.datatype;
  const double size = std::round(std::abs(converted.value));
  const int fewerWhenLarge = size < 10 ? 2 : size < 100 ? 1 : 0;
  // clang-format off
  switch (GetUnitClass(type)) {
    case Distance:
      return {type == kOffCourseData ? 3 : type == kRadarRangeData ? 4 : 6, fewerWhenLarge};
    case PositionError: case Depth:                               return {4, size < 100 ? 1 : 0};
    case Altitude:                                                return {5, 0};
    case Pressure: case Volume: case Economy:                     return {5, 2};
    case Speed:                                                   return {4, fewerWhenLarge};
    case Revolutions: case TimeOfDay: case Duration: case Date:   return {6, 0};
    case Hours:                                                   return {6, 2};
    case Percent: case Trim:                                      return {3, 0};
    case Number:                                                  return {5, 3};
    case Special:                                                 return {10, 0};
    default:                                                      return {3, 1};
  }
  // clang-format on
}
