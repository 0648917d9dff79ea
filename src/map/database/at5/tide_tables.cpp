#include "map/database/at5/tide_tables.h"

#include <algorithm>
#include <array>

#include "map/database/at5/reader.h"
#include "tides/current_predictor.h"
#include "tides/tide_predictor.h"

namespace {

/** In the order of the file: each a count and as many slots of one size. */
enum tTable { kTideStations, kTideConstants, kCurrentStations, kCurrentConstants, kYears, kTables };
constexpr int kSlotBytes[kTables] = {15, 1001, 19, 609, 1029};

class tTideSection {
 public:
  explicit tTideSection(const tAT5StationSource& station) {
    if (station.section == 0 || !in.Open(station.fileId)) return;
    in.SeekTo(station.section);
    for (int table = 0; table < kTables && in.IsGood(); ++table) {
      counts[table] = in.Count(kSlotBytes[table]);
      starts[table] = in.Position();
      in.Skip(counts[table] * kSlotBytes[table]);
    }
  }

  bool Seek(tTable table, int index) {
    if (index < 0 || index >= counts[table]) return false;
    in.SeekTo(starts[table] + index * kSlotBytes[table]);
    return true;
  }

  /** Hours and minutes, each with its sign. */
  int Seconds() {
    const int hours = in.Int8();
    return hours * 3600 + in.Int8() * 60;
  }

  template <class tPair>
  std::vector<tPair> Pairs() {
    constexpr int kMost = 128;
    std::vector<tPair> pairs(std::min(in.Count(8), kMost));
    for (tPair& pair : pairs) pair = {float(in.Fixed16_16()), float(in.Fixed16_16())};
    return pairs;
  }

  tTideYear Year(int year) {
    if (!Seek(kYears, 0) || !Seek(kYears, year - in.UInt16())) return {year, {}};
    in.Skip(3);
    tTideYear table{year, Pairs<tTideYear::tSlot>()};
    if (!in.IsGood()) table.slots.clear();
    return table;
  }

  tAT5Reader in;

 private:
  std::array<int, kTables> counts = {}, starts = {};
};

tCurrentStation ReadCurrentConstants(tTideSection& section) {
  tAT5Reader& in = section.in;
  tCurrentStation station;
  in.UInt16();
  station.isHydraulic = in.Byte() == 1;
  station.kind = tCurrentStation::tKind(std::min<int>(in.Byte(), tCurrentStation::AlongAndAcross));
  station.floodDegrees = in.UInt16();
  station.ebbDegrees = in.UInt16();
  station.first.mean = float(in.Fixed16_16());
  station.second.mean = float(in.Fixed16_16());
  const std::vector<tConstituent> pairs = section.Pairs<tConstituent>();
  // Some of the constituents would make a curve that looks right and is not.
  const std::size_t needed = station.kind == tCurrentStation::Reversing ? 1 : 2;
  if (pairs.size() < needed * tCurrentStation::kConstituents) in.Fail();
  const auto after = [&](int components) {
    return pairs.begin() + std::min(components * tCurrentStation::kConstituents, pairs.size());
  };
  station.first.constituents.assign(after(0), after(1));
  if (station.kind != tCurrentStation::Reversing)
    station.second.constituents.assign(after(1), after(2));
  return station;
}

}  // namespace

std::optional<tTidePredictor> tAT5StationSource::ReadTidePredictor(int year) const {
  tTideSection section(*this);
  tAT5Reader& in = section.in;
  if (!section.Seek(kTideStations, index)) return std::nullopt;
  tTideOffset offset{.isReference = in.Byte() == 1};
  offset.high.seconds = section.Seconds();
  offset.low.seconds = section.Seconds();
  for (tTideOffset::tCorrection* water : {&offset.high, &offset.low}) {
    water->factor = in.Fixed8_8();
    water->addMetres = in.Fixed8_8();
  }
  if (!section.Seek(kTideConstants, in.UInt16())) return std::nullopt;
  tTideStation station;
  in.UInt16();
  station.datumFeet = float(in.Fixed16_16());
  in.UInt16();
  station.constituents = section.Pairs<tConstituent>();
  if (!in.IsGood()) return std::nullopt;
  return tTidePredictor(section.Year(year), station, offset);
}

std::optional<tCurrentPredictor> tAT5StationSource::ReadCurrentPredictor(int year) const {
  tTideSection section(*this);
  tAT5Reader& in = section.in;
  if (!section.Seek(kCurrentStations, index)) return std::nullopt;
  tCurrentOffset offset{.isReference = in.Byte() == 1};
  const std::array streams{&offset.flood, &offset.ebb};
  for (tCurrentOffset::tCorrection* stream : streams) {
    stream->slackBeforeSeconds = section.Seconds();
    stream->maximumSeconds = section.Seconds();
  }
  for (tCurrentOffset::tCorrection* stream : streams) stream->speedRatio = in.Fixed8_8();
  for (tCurrentOffset::tCorrection* stream : streams) stream->degrees = in.UInt16();
  if (!section.Seek(kCurrentConstants, in.UInt16())) return std::nullopt;
  const tCurrentStation station = ReadCurrentConstants(section);
  if (!in.IsGood()) return std::nullopt;
  return tCurrentPredictor(section.Year(year), station, offset);
}
