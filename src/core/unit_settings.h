#pragma once

#include <cstddef>
#include <cstdint>

#include "core/settings_record.h"

// The settings hold their numbers. A new one stands before `Count`, which is no unit.
enum class tDistanceUnit { Statute, Nautical, Metric, Count };  // of speeds too
enum class tTemperatureUnit { Fahrenheit, Celsius, Kelvin, Count };
enum class tDepthUnit { Feet, Fathoms, Meters, Count };
enum class tAltitudeUnit { Feet, Meters, Count };
enum class tHeadingReference { True, Magnetic, Count };
enum class tPressureUnit { InchesHg, Millibars, Bars, Psi, Hectopascals, Kilopascals, Count };
enum class tVolumeUnit { Liters, Gallons, Count };

/** The unit's row of a table that has one for each, in their order. */
template <class TUnit, class TRow, std::size_t rows>
constexpr const TRow& ForUnit(const TRow (&table)[rows], TUnit unit) {
  static_assert(rows == static_cast<std::size_t>(TUnit::Count),
                "the table needs a row for each unit");
  return table[static_cast<std::size_t>(unit)];
}

/** How a stored value is shown: times the factor, with the short name, which goes through Tr(). */
struct tMeasure {
  double factor;
  const char* name;
  double zero = 0;  // what 0 is shown as, where a scale begins elsewhere

  constexpr double Shown(double stored) const { return stored * factor + zero; }
  constexpr double Stored(double shown) const { return (shown - zero) / factor; }
};

/** The units the user reads:
 *
 *      const tUnitSettings units = kUnitSettings.Load();
 *      text = FormatDoubleFitted(nauticalMiles * units.Distance().factor, 4, 2) +
 *             Tr(units.Distance().name); */
struct tUnitSettings {
  tDistanceUnit distance = tDistanceUnit::Statute;
  tTemperatureUnit temperature = tTemperatureUnit::Fahrenheit;
  int unused2 = 0;
  tDepthUnit depth = tDepthUnit::Feet;
  tAltitudeUnit altitude = tAltitudeUnit::Feet;  // metres exactly when distances are metric
  int metric = 0;                                // 1 then, too
  tHeadingReference heading = tHeadingReference::Magnetic;
  tPressureUnit pressure = tPressureUnit::Psi;
  tVolumeUnit volume = tVolumeUnit::Gallons;
  int anglesInDegrees = 1;  // else in radians; no screen offers that

  const tMeasure& Distance() const;       // from nautical miles: mi, nm, km
  const tMeasure& ShortDistance() const;  // from nautical miles: ft, ft, m
  const tMeasure& Speed() const;          // from knots
  const tMeasure& Depth() const;          // from feet
  const tMeasure& Altitude() const;       // from feet
  const tMeasure& Temperature() const;    // from degrees Celsius
  const tMeasure& Pressure() const;       // from inches of mercury
  const tMeasure& Volume() const;         // from US gallons
  const tMeasure& FuelFlow() const;       // from US gallons an hour

  static tUnitSettings First();
  void Fields(auto& record) {
    record.Int16(distance, temperature, depth, unused2, altitude, metric, heading, pressure, volume,
                 anglesInDegrees);
  }
  void Mend();
};

inline constexpr tSettingsRecord<tUnitSettings> kUnitSettings{
    .number = 4,
    .defaults = tUnitSettings::First,
    .whenMissing = tSettingsRecord<tUnitSettings>::Leave};
