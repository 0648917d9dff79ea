// links: chart_maker map_chart_engine
#include "fuzz/fuzz.h"
#include "make_chart/writer/container.h"
#include "map/chart_engine/station_chart.h"

using namespace chart;

namespace {

constexpr tMoment kNow = StartOfYear(1971) + 100 * kDay;

template <class tPrediction>
bool StaysInItsDay(const tObjectTables& tables, int object) {
  auto prediction = tPrediction::Of(tables, object, {kNow, 3600});
  if (!prediction) return true;
  prediction->Series({kNow, 5 * kHour, 5});
  const auto day = prediction->Day(kNow);
  return !day || std::ranges::all_of(*day, [](const auto& e) { return IsOnDay(e.time, kNow); });
}

bool FuzzChartTides(std::span<const uint8_t> container) {
  tChartBytes bytes(std::make_unique<tMemorySource>(container));
  const auto tables = tObjectTables::Open(bytes, 0);
  for (int object = 1; tables && object <= 10; ++object) {
    if (!StaysInItsDay<tTide>(*tables, object) || !StaysInItsDay<tCurrent>(*tables, object))
      return false;
  }
  return true;
}

/** With few years, so that most damage meets a station. */
std::string Seed() {
  auto source = tStationChart::Source(tStationChart::OfEachMethod());
  for (auto& constituent : source.years.constituents) constituent.years.resize(4);
  const std::vector<uint8_t> bytes = chartmaker::ContainerOf(source).All();
  return {bytes.begin(), bytes.end()};
}

}  // namespace

FUZZ(FuzzChartTides, {Seed()})
