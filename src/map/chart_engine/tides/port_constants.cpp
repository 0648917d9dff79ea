#include "map/chart_engine/tides/port_constants.h"

#include "map/chart_engine/tides/moon_phases.h"

namespace chart {
namespace {

constexpr size_t kMonths = 12;
constexpr size_t kMostMeanLevels = 10;

/** Both kinds of port list their constants in one order: once each, or with a count before them. */
class tGroupReader {
 public:
  explicit tGroupReader(const tStationData& data) : data(data) {}

  std::vector<double> Next(double scale, size_t most = kMonths, double otherwise = NAN) {
    const size_t count = IsCounted() ? data.Byte(offset++) : 1;
    std::vector<double> values;
    for (size_t i = 0; i < std::min(count, most); ++i) {
      values.push_back(data.Value(offset + 4 * i).value_or(otherwise) * scale);
    }
    offset += 4 * count;
    if (values.empty()) values.push_back(otherwise);
    return values;
  }

  tPortConstants::tWave NextWave(double scale, double otherwise) {
    return {{Next(1, kMonths, otherwise)}, {Next(scale, kMonths, otherwise)}};
  }

  tPortConstants::tMonthly Seasonal(double unit) {
    if (!IsCounted()) return SeasonalCorrections(data, offset, unit);
    return {data.Byte(offset) > 0 ? Next(unit) : std::vector{0.0}};
  }

 private:
  bool IsCounted() const { return data.Family() == tStationData::tFamily::ByMonth; }

  const tStationData& data;
  size_t offset = 32;
};

}  // namespace

double tPortConstants::tMonthly::In(int month) const {
  if (values.size() == 1) return values[0];
  return month <= std::ssize(values) ? values[month - 1] : NAN;
}

tPortConstants::tMonthly SeasonalCorrections(const tStationData& data, size_t offset, double unit) {
  if (data.Size() <= offset + 4) return {{0}};
  tPortConstants::tMonthly months;
  for (size_t i = 0; i < kMonths; ++i) months.values.push_back(data.Number(offset + 4 * i) * unit);
  return months;
}

tPortConstants tPortConstants::Of(const tStationData& data) {
  const double unit = data.MetresInUnit();
  tGroupReader groups(data);
  tPortConstants port;
  port.zone = data.ZoneSeconds();
  port.meanLevels = groups.Next(1, kMostMeanLevels);
  const bool hasAge = port.meanLevels.size() > 1;
  for (size_t i = hasAge; i < port.meanLevels.size(); ++i) port.meanLevels[i] *= unit;
  for (tWave& wave : port.main) wave = groups.NextWave(unit, NAN);
  port.quarterDiurnal = groups.NextWave(1 / unit, 0);
  port.sixthDiurnal = groups.NextWave(1 / (unit * unit), 0);
  port.seasonal = groups.Seasonal(unit);
  return port;
}

double tPortConstants::MeanLevel(tMoment dayStart) const {
  constexpr int kFarthestFromSprings = 7;
  if (meanLevels.size() == 1 || std::isnan(meanLevels[0])) return meanLevels[0];
  const tMoment now = dayStart - zone;
  tMoonPhase last = PreviousMoonPhase(now), next = NextMoonPhase(now);
  if (last.IsQuarter()) last = PreviousMoonPhase(last.time);
  if (next.IsQuarter()) next = NextMoonPhase(next.time);

  const double age = std::trunc(meanLevels[0]);
  const double days = std::min(std::abs(DaysBetween(last.time, now) - age),
                               std::abs(DaysBetween(now, next.time) + age));
  const size_t index = days > kFarthestFromSprings ? 1 : static_cast<size_t>(days) + 2;
  return index < meanLevels.size() ? meanLevels[index] : NAN;
}

}  // namespace chart
