#include "pages/map/cursor_texts.h"

#include "core/geo/magnetic_model.h"
#include "core/geo/nav_calculator.h"
#include "core/text/date_text.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "nav/gps/gps.h"
#include "ui/toolkit/bearing_text.h"
#include "ui/toolkit/distance_text.h"

namespace {

tString Join(const auto& texts, const char* between) {
  tString all;
  for (const tString& text : texts) {
    if (!text.IsEmpty()) all += all.IsEmpty() ? text : between + text;
  }
  return all;
}

}  // namespace

tMapWording tMapWording::Load() {
  return {kUnitSettings.Load(), tPositionFormat(kPositionSettings.Load()),
          kPageLayoutSettings.Load().use};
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

  const bool isShort = IsShort(way.distance);
  const tMeasure& unit = isShort ? units.ShortDistance() : units.Distance();
  const double shown = unit.Shown(way.distance);
  return (isShort ? DecimalText(shown, 0) : FormatDistance(shown)) + " " + Tr(unit.name) + "\n" +
         BearingText(way.bearing, from, utc);
}

tString tMapWording::RunText(const tGpsRunPoint& point) const {
  const tMeasure& speed = units.Speed();
  return JoinLines(
      {FormatTime(tDateTime(GPS().LocalAt(point.time)), kDateTimeFormats.Load().time, true),
       DecimalText(speed.Shown(point.speed), 1) + " " + Tr(speed.name),
       BearingText(point.course * kRadiansPerDegree, tLatLon(point.position), point.time)});
}

tString tMapWording::BearingText(double radians, const tLatLon& from, std::int32_t utc) const {
  const bool isMagnetic = units.heading == tHeadingReference::Magnetic;
  if (isMagnetic) {
    tMagneticModel compass;
    compass.SetTime(utc);
    compass.Update(from);
    radians = compass.SubtractAngleOffset(radians);
  }
  return FormatBearing(radians, use == tPageLayoutSettings::kAviation,
                       isMagnetic ? Tr("mag") : Tr("true"));
}

tString JoinLines(std::initializer_list<tString> texts) { return Join(texts, "\n"); }
