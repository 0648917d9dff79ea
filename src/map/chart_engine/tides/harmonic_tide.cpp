#include "map/chart_engine/tides/derived_curve.h"

namespace chart {
namespace {

class tHarmonicTide : public tTideMethod {
 public:
  tHarmonicTide(tHarmonicCurve curve, std::optional<tDerivedCurve> derived)
      : curve(std::move(curve)), derived(std::move(derived)) {}

  double HeightAt(tMoment time) override {
    return derived ? derived->At(curve, time) : curve.At(time);
  }

  std::optional<std::vector<tWaterLevel>> Day(tMoment start) override {
    const tDifference high = derived ? derived->high : tDifference{};
    const tDifference low = derived ? derived->low : tDifference{};
    const tMoment end = start + kDay - std::min(high.Later(), low.Later());
    std::vector<tWaterLevel> events;
    tMoment time = start - 15 * kMinute - std::max(high.Later(), low.Later());
    for (int looked = 0; time < end && looked < kMostTurns; ++looked) {
      const auto turn = curve.NextTurn(time);
      if (!turn) return {};
      time = turn->time;
      const tDifference& difference = turn->isHigh ? high : low;
      const tMoment here = NearestMinute(time + difference.Later());
      if (!difference.IsKnown() || !IsOnDay(here, start)) continue;
      events.push_back({turn->isHigh ? tWaterLevel::tKind::High : tWaterLevel::tKind::Low, here,
                        curve.At(time) * difference.ratio + difference.added});
    }
    return events;
  }

 private:
  const tHarmonicCurve curve;
  std::optional<tDerivedCurve> derived;
};

}  // namespace

std::unique_ptr<tTideMethod> HarmonicTide(const tStationSource& source) {
  constexpr size_t kMean = 32, kConstituents = 36, kHigh = 4, kLow = 16;
  const tStationData& data = source.measured;
  if (data.Size() < kConstituents) return {};
  const double unit = data.MetresInUnit();
  const auto curve = tHarmonicCurve::Of(source, {kMean, (data.Size() - kConstituents) / 8, unit});
  if (!curve) return {};
  if (!source.derived) return std::make_unique<tHarmonicTide>(*curve, std::nullopt);
  const auto differenceAt = [&own = *source.derived, unit](size_t offset) {
    return tDifference{own.Number(offset) * kMinute, own.Number(offset + 4),
                       own.Number(offset + 8) * unit};
  };
  return std::make_unique<tHarmonicTide>(*curve,
                                         tDerivedCurve(differenceAt(kHigh), differenceAt(kLow)));
}

}  // namespace chart
