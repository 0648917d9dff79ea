#pragma once

#include "core/geo/lat_lon.h"
#include "core/geo/magnetic_model.h"
#include "core/text/string.h"

/** Bearings as the user reads them, true or magnetic, by his settings when it is made. In radians. */
class tCompass {
 public:
  /** Of today. */
  tCompass();
  /** With the variation of another day, in seconds since 2000. */
  explicit tCompass(std::int32_t time);

  /** Of a way that begins at a place. Asking about the same place again costs nothing. */
  double Shown(double trueBearing, const tLatLon& from);
  double True(double shownBearing, const tLatLon& from);
  /** "true" or "mag". */
  tString Name() const;

 private:
  bool isMagnetic;
  tMagneticModel model;
};

/** The great circle from one place to another. */
struct tWay {
  tWay(const tLatLon& from, const tLatLon& to);

  double nauticalMiles;
  /** True, at its beginning. */
  double bearing;
};
