#pragma once

#include "map/chart_engine/tides/method.h"
#include "map/chart_engine/tides/tidal_angles.h"

namespace chart {

/** What a chart holds about a standard port. Heights are metres; what it lacks is NaN. */
struct tPortConstants {
  /** One value for the whole year, or one for each month. */
  struct tMonthly {
    std::vector<double> values;

    double In(int month) const;
  };
  struct tWave {
    tMonthly lagDegrees, amplitude;
  };

  static tPortConstants Of(const tStationData& data);
  /** On the day that begins then. */
  double MeanLevel(tMoment dayStart) const;

  tMoment zone = 0;
  /** One level; or the days by which springs follow the moon, and nine levels. */
  std::vector<double> meanLevels;
  std::array<tWave, kMainConstituents> main;
  /** Of shallow water: times the square and the cube of the semi-diurnal tide. */
  tWave quarterDiurnal, sixthDiurnal;
  tMonthly seasonal;
};

/** Twelve corrections from that offset on, or none where the data end before them. */
tPortConstants::tMonthly SeasonalCorrections(const tStationData& data, size_t offset, double unit);

}  // namespace chart
