#include "pages/map/cursor_texts.h"

#include "core/geo/magnetic_model.h"
#include "core/geo/nav_calculator.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "ui/toolkit/bearing_text.h"

namespace {

tString Join(const auto& texts, const char* between) {
  tString all;
  for (const tString& text : texts) {
    if (!text.IsEmpty()) all += all.IsEmpty() ? text : between + text;
  }
  return all;
}

}  // namespace

tMapWording tMapWording::Load(tLanguage language) {
  return {kUnitSettings.Load(), tPositionFormat(kPositionSettings.Load(), language),
          kPageLayoutSettings.Load().value};
}

bool tMapWording::IsShort(double nauticalMiles) const {
  if (use == tPageLayoutSettings::kAviation) return false;
  // A hair less, so that what is meant to be a round tenth is not short.
  constexpr double kTenth = 0.0999999, kHalf = 0.4999999;
  return units.Distance().Shown(nauticalMiles) <
         (use == tPageLayoutSettings::kCloseRange ? kHalf : kTenth);
}

tString tMapWording::PositionText(const tLatLon& place) const {
  return Join(position.FormatPosition(place).lines, "  ");
}

tString tMapWording::WayText(const tLatLon& from, const tLatLon& to, std::int32_t utc) const {
  tNavCalculator way;
  way.position = from;
  way.SetDestination(to);
  way.Update();

  const bool isMagnetic = units.heading == tHeadingReference::Magnetic;
  if (isMagnetic) {
    tMagneticModel compass;
    compass.SetTime(utc);
    compass.Update(from);
    way.bearing = compass.SubtractAngleOffset(way.bearing);
  }
  const bool isShort = IsShort(way.distance);
  const tMeasure& unit = isShort ? units.ShortDistance() : units.Distance();
  const double shown = unit.Shown(way.distance);
  return (isShort ? DecimalText(shown, 0) : FormatDoubleFitted(shown, 4, 2)) + " " + Tr(unit.name) +
         "\n" +
         FormatBearing(way.bearing, use == tPageLayoutSettings::kAviation,
                       isMagnetic ? Tr("mag") : Tr("true"));
}

tString JoinLines(std::initializer_list<tString> texts) { return Join(texts, "\n"); }
