#include "map/chart_engine/tides/predictions.h"

#include "map/chart_engine/tides/method.h"

namespace chart {
namespace {

using tStations = tObjectTables::tStations;
using tFamily = tStationData::tFamily;

std::optional<tStationSource> SourceOf(const tObjectTables& tables, int object, tStations table,
                                       tOccasion occasion) {
  const auto offset = tables.FindStation(object, table);
  const auto record = offset ? tables.Station(table, *offset) : std::nullopt;
  if (!record) return {};
  const tStationData own(*record);
  const int year = DateOf(occasion.local).year;
  if (record->reference == 0) return tStationSource{tables, own, {}, year};
  const bool followsTide = own.Family() == tFamily::StreamTable;
  const auto reference = tables.Station(followsTide ? tStations::Tides : table, record->reference);
  if (!reference) return {};
  return tStationSource{tables, tStationData(*reference), own, year};
}

const tStationData& OwnData(const tStationSource& source) {
  return source.derived ? *source.derived : source.measured;
}

bool IsAllHarmonic(const tStationSource& source) {
  return OwnData(source).Family() == tFamily::Harmonic &&
         source.measured.Family() == tFamily::Harmonic;
}

/** The differences of a harmonic station lead to its own zone; those of a port stay in that of its
 *  standard port. */
tMoment ZoneOf(const tStationSource& source) {
  return (IsAllHarmonic(source) ? OwnData(source) : source.measured).ZoneSeconds();
}

bool IsSound(const tWaterLevel& level) { return std::isfinite(level.metres); }
bool IsSound(const tStream& stream) { return std::isfinite(stream.knots); }

template <class T>
std::optional<std::vector<T>> InLocalTime(std::optional<std::vector<T>> list, tMoment ahead,
                                          size_t most = SIZE_MAX) {
  if (!list) return {};
  if (list->size() > most) list->resize(most);
  for (T& entry : *list) {
    if (!IsSound(entry)) return {};
    entry.time -= ahead;
  }
  return list;
}

}  // namespace

std::optional<tTide> tTide::Of(const tObjectTables& tables, int object, tOccasion occasion) {
  const auto source = SourceOf(tables, object, tStations::Tides, occasion);
  if (!source) return {};
  tTide tide;
  const tFamily family = OwnData(*source).Family();
  if (IsAllHarmonic(*source)) {
    tide.method = HarmonicTide(*source);
  } else if (family != tFamily::Harmonic && family != tFamily::Unknown &&
             source->measured.IsPort()) {
    tide.method = PortTide(*source);
  }
  if (!tide.method) return {};
  tide.ahead = ZoneOf(*source) - occasion.zoneSeconds;
  return tide;
}

std::optional<double> tTide::HeightAt(tMoment time) {
  const double metres = method->HeightAt(time + ahead);
  return std::isfinite(metres) ? std::optional(metres) : std::nullopt;
}

std::optional<std::vector<tWaterLevel>> tTide::Series(tSteps steps) {
  if (steps.step <= 0) return {};
  steps.start += ahead;
  std::vector<tWaterLevel> levels;
  for (const double metres : method->Series(steps)) {
    levels.push_back({tWaterLevel::tKind::Sample, steps[std::ssize(levels)], metres});
  }
  return InLocalTime<tWaterLevel>(std::move(levels), ahead);
}

std::optional<std::vector<tWaterLevel>> tTide::Day(tMoment time) {
  return InLocalTime(method->Day(StartOfDay(time) + ahead), ahead, kMostEvents);
}

std::optional<tCurrent> tCurrent::Of(const tObjectTables& tables, int object, tOccasion occasion) {
  const auto source = SourceOf(tables, object, tStations::Currents, occasion);
  if (!source) return {};
  tCurrent current;
  const tStationData::tAxes axes = source->measured.Axes();
  if (OwnData(*source).Family() == tFamily::StreamTable) {
    if (source->measured.IsPort()) current.method = TabledStream(*source);
  } else if (IsAllHarmonic(*source) && axes != tStationData::tAxes::Unknown) {
    current.method = (axes == tStationData::tAxes::One ? ReversingCurrent : RotaryCurrent)(*source);
  }
  if (!current.method) return {};
  current.ahead = ZoneOf(*source) - occasion.zoneSeconds;
  return current;
}

std::optional<tStream> tCurrent::At(tMoment time) {
  tStream stream = method->At(time + ahead);
  stream.time = time;
  return IsSound(stream) ? std::optional(stream) : std::nullopt;
}

std::optional<std::vector<tStream>> tCurrent::Series(tSteps steps) {
  if (steps.step <= 0) return {};
  steps.start += ahead;
  return InLocalTime<tStream>(method->Series(steps), ahead);
}

std::optional<std::vector<tStream>> tCurrent::Day(tMoment time) {
  return InLocalTime(method->Day(StartOfDay(time) + ahead), ahead, kMostEvents);
}

}  // namespace chart
