#pragma once

#include "map/chart_engine/tides/port_constants.h"

namespace chart {

/** The simplified harmonic method of the tide tables: M2, S2, K1 and O1 with their neighbours,
 *  worked out for each day, and two corrections for shallow water. */
class tStandardPort : public tTideMethod {
 public:
  explicit tStandardPort(const tStationData& data) : constants(tPortConstants::Of(data)) {}

  double HeightAt(tMoment time) override;
  std::optional<std::vector<tWaterLevel>> Day(tMoment start) override;

  /** To the minute, and up to 20 minutes before `from`. Nothing for a tide that stands still. */
  std::optional<tWaterLevel> NextExtreme(tMoment from);
  /** At least those in between. Of a double high or low water only the more extreme. */
  std::optional<std::vector<tWaterLevel>> Extremes(tMoment from, tMoment to);

  const tPortConstants constants;

 private:
  struct tWave {
    double lagDegrees, amplitude;
  };
  struct tDay {
    tMoment start;
    double level;
    tTidalAngles angles, tomorrow;
    std::array<tWave, kMainConstituents> main;
    tWave quarterDiurnal, sixthDiurnal;
  };
  tDay Prepared(tMoment start) const;

  /** Two, for a search goes to and fro across midnight. */
  std::array<std::optional<tDay>, 2> days;
};

}  // namespace chart
