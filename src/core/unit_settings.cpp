#include "core/unit_settings.h"

#include "core/first_settings.h"
#include "core/temperature.h"

namespace {

constexpr tMeasure kDistances[] = {{1.15077944802, "mi"}, {1.0, "nm"}, {1.8519999999942989, "km"}};
constexpr tMeasure kShortDistances[] = {
    {6076.1154855456, "ft"}, {6076.1154855456, "ft"}, {1851.9999999942988, "m"}};
constexpr tMeasure kSpeeds[] = {{1.15077944802, "mph"}, {1.0, "kn"}, {1.8519999999942989, "kph"}};
constexpr tMeasure kDepths[] = {{1.0, "ft"}, {1.0 / 6, "fa"}, {0.3048, "m"}};
constexpr tMeasure kAltitudes[] = {{1.0, "ft"}, {0.3048, "m"}};
constexpr tMeasure kTemperatures[] = {
    {1.8, "°F", CelsiusToFahrenheit(0)}, {1.0, "°C"}, {1.0, "°K", CelsiusToKelvin(0)}};
constexpr tMeasure kPressures[] = {{1.0, "\"Hg"},      {33.86389, "mb"},  {0.03386389, "b"},
                                   {0.4911541, "PSI"}, {33.86389, "hPa"}, {3.386389, "kPa"}};
constexpr tMeasure kVolumes[] = {{3.785411784, "L"}, {1.0, "gal"}};
constexpr tMeasure kFuelFlows[] = {{3.785411784, "L/hr"}, {1.0, "gal/hr"}};

/** Puts a code that names no unit back to the first one. */
template <class T>
void MendUnit(T& unit) {
  if (unit < T() || unit >= T::Count) unit = T();
}

}  // namespace

const tMeasure& tUnitSettings::Distance() const { return ForUnit(kDistances, distance); }
const tMeasure& tUnitSettings::ShortDistance() const { return ForUnit(kShortDistances, distance); }
const tMeasure& tUnitSettings::Speed() const { return ForUnit(kSpeeds, distance); }
const tMeasure& tUnitSettings::Depth() const { return ForUnit(kDepths, depth); }
const tMeasure& tUnitSettings::Altitude() const { return ForUnit(kAltitudes, altitude); }
const tMeasure& tUnitSettings::Temperature() const { return ForUnit(kTemperatures, temperature); }
const tMeasure& tUnitSettings::Pressure() const { return ForUnit(kPressures, pressure); }
const tMeasure& tUnitSettings::Volume() const { return ForUnit(kVolumes, volume); }
const tMeasure& tUnitSettings::FuelFlow() const { return ForUnit(kFuelFlows, volume); }

tUnitSettings tUnitSettings::First() {
  tUnitSettings units;
  if (FirstSettings().europeanUnits) {
    units.distance = tDistanceUnit::Metric;
    units.temperature = tTemperatureUnit::Celsius;
    units.depth = tDepthUnit::Meters;
    units.altitude = tAltitudeUnit::Meters;
    units.metric = 1;
    units.pressure = tPressureUnit::Millibars;
  }
  return units;
}

void tUnitSettings::Mend() {
  MendUnit(distance);
  MendUnit(temperature);
  MendUnit(depth);
  MendUnit(altitude);
  MendUnit(heading);
  MendUnit(pressure);
  MendUnit(volume);
}
