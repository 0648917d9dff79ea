#include "map/chart/station_now.h"

#include <map>

#include "map/chart/station_day.h"
#include "nav/gps/gps.h"

namespace {

/** The gauge says "falling" when the water will be lower by then. */
constexpr chart::tMoment kTrendSeconds = 15 * chart::kMinute;
constexpr size_t kStationsKept = 256;

/** What was last worked out for each station, and for when. */
template <class T>
class tKept {
 public:
  T Get(const tOpenChart& chart, int object, chart::tOccasion when, auto workOut) {
    if (entries.size() > kStationsKept) entries.clear();
    const tKey key{chart.Id(), when.local, when.zoneSeconds};
    const auto found = entries.find(object);
    if (found != entries.end() && found->second.first == key) return found->second.second;
    return (entries[object] = {key, workOut()}).second;
  }
  void Clear() { entries.clear(); }

 private:
  using tKey = std::tuple<std::int32_t, chart::tMoment, int>;
  std::map<int, std::pair<tKey, T>> entries;
};

// Only for who holds the open chart.
tKept<std::optional<tTideGauge>> gExtremes, gGauges;
tKept<std::optional<tCurrentArrow>> gArrows;

chart::tOccasion ThisMinute() {
  const std::int32_t utc = GPS().Utc(), local = GPS().LocalAt(utc);
  return OccasionOf(local / 60 * 60, local - utc);
}

template <class tPrediction>
std::optional<tPrediction> PredictionOf(const tOpenChart& chart, int object,
                                        chart::tOccasion when) {
  const chart::tObjectTables* tables = chart.TablesOf(chart.Id());
  return tables ? tPrediction::Of(*tables, object, when) : std::nullopt;
}

/** The highest and the lowest water of the day. */
std::optional<tTideGauge> ExtremesOf(chart::tTide& tide, chart::tMoment day) {
  const auto events = tide.Day(day);
  if (!events) return {};
  if (events->empty()) return tTideGauge{};
  const auto [low, high] = std::ranges::minmax(*events, {}, &chart::tWaterLevel::metres);
  return tTideGauge{{}, static_cast<float>(high.metres), static_cast<float>(low.metres)};
}

}  // namespace

std::optional<tTideGauge> TideNow(const tOpenChart& chart, int object) {
  const chart::tOccasion now = ThisMinute();
  return gGauges.Get(chart, object, now, [&]() -> std::optional<tTideGauge> {
    auto tide = PredictionOf<chart::tTide>(chart, object, now);
    const auto levels = tide ? tide->Series({now.local, kTrendSeconds, 2}) : std::nullopt;
    if (!levels) return {};
    const chart::tOccasion today{chart::StartOfDay(now.local), now.zoneSeconds};
    auto gauge =
        gExtremes.Get(chart, object, today, [&] { return ExtremesOf(*tide, today.local); });
    if (!gauge) return {};
    gauge->now = static_cast<float>(levels->front().metres);
    gauge->isFalling = levels->back().metres < levels->front().metres;
    return gauge;
  });
}

std::optional<tCurrentArrow> CurrentNow(const tOpenChart& chart, int object) {
  const chart::tOccasion now = ThisMinute();
  return gArrows.Get(chart, object, now, [&]() -> std::optional<tCurrentArrow> {
    auto current = PredictionOf<chart::tCurrent>(chart, object, now);
    const auto stream = current ? current->At(now.local) : std::nullopt;
    if (!stream) return {};
    return tCurrentArrow{static_cast<float>(stream->knots), DirectionOf(*stream)};
  });
}

void ForgetStations(const tOpenChart&) {
  gExtremes.Clear();
  gGauges.Clear();
  gArrows.Clear();
}
