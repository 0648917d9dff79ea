#include "map/chart_engine/tides/method.h"

namespace chart {

tStationData::tFamily tStationData::Family() const {
  switch (record.method & 0xF0) {
    case 0x00:
    case 0x40:
      return tFamily::Harmonic;
    case 0x80:
      return tFamily::FourConstituents;
    case 0x90:
      return tFamily::ByMonth;
    case 0x20:
      return tFamily::StreamTable;
    default:
      return tFamily::Unknown;
  }
}

std::vector<double> tTideMethod::Series(tSteps steps) {
  std::vector<double> heights;
  for (int i = 0; i < steps.count; ++i) heights.push_back(HeightAt(steps[i]));
  return heights;
}

std::vector<tStream> tCurrentMethod::Series(tSteps steps) {
  std::vector<tStream> streams;
  for (int i = 0; i < steps.count; ++i) streams.push_back(At(steps[i]));
  return streams;
}

}  // namespace chart
