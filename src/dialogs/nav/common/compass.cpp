#include "dialogs/nav/common/compass.h"

#include "core/geo/nav_calculator.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "nav/gps/gps.h"

tCompass::tCompass() : tCompass(GPS().Utc()) {}

tCompass::tCompass(std::int32_t time)
    : isMagnetic(kUnitSettings.Load().heading == tHeadingReference::Magnetic) {
  if (isMagnetic) model.SetTime(time);
}

double tCompass::Shown(double trueBearing, const tLatLon& from) {
  if (!isMagnetic) return trueBearing;
  model.Update(from);
  return model.SubtractAngleOffset(trueBearing);
}

double tCompass::True(double shownBearing, const tLatLon& from) {
  if (!isMagnetic) return shownBearing;
  model.Update(from);
  return model.AddAngleOffset(shownBearing);
}

tString tCompass::Name() const { return isMagnetic ? Tr("mag") : Tr("true"); }

tWay::tWay(const tLatLon& from, const tLatLon& to) {
  tNavCalculator way;
  way.position = from;
  way.SetDestination(to);
  way.UpdateDistance();
  way.UpdateBearing();
  nauticalMiles = way.distance;
  bearing = way.bearing;
}
