#pragma once

#include <cstdint>
#include <vector>

#include "core/geo/lat_lon.h"

/**
 * Magnetic variation at a place and time, for turning true bearings into magnetic ones and back.
 * Costs one comparison as long as neither changes.
 */
class tMagneticModel {
 public:
  /** Knows the time of its epoch until told another. */
  tMagneticModel();

  /** Seconds since 2000. A time beyond the model's five years is traced and used all the same. */
  void SetTime(int32_t seconds);
  void Update(const tLatLon& position);

  /** Radians, east positive. */
  double variation = 0;

  /** True to magnetic, and magnetic to true; both in 0 to 2 pi. */
  double SubtractAngleOffset(double angle) const;
  double AddAngleOffset(double angle) const;

 private:
  struct tTerm {
    double g, h;
  };

  void SetYears(double sinceEpoch);
  double VariationAt(const tLatLon& position) const;

  std::vector<tTerm> terms;
  tLatLon lastPosition;
};
