#include "make_map/writer/tide_tables.h"

namespace mapmaker {
namespace {

constexpr size_t kTideSlot = 1001;
constexpr size_t kCurrentSlot = 609;
constexpr size_t kYearSlot = 1029;
constexpr size_t kYearTerms = 128;

/** Hours and minutes, both with the sign of the whole. */
void WriteTime(tBytes& out, int minutes) { out.U8(minutes / 60).U8(minutes % 60); }

void WriteTerms(tBytes& out, std::vector<tTerm> terms, size_t count) {
  terms.resize(count);
  for (const tTerm& term : terms) out.Fixed16_16(term.size).Fixed16_16(term.radians);
}

void Write(tBytes& out, const tTideStation& station, int) {
  out.U8(station.isReference);
  for (int minutes : {station.highMinutes, station.lowMinutes}) WriteTime(out, minutes);
  out.Fixed8_8(station.highFactor).Fixed8_8(station.highAddendMetres);
  out.Fixed8_8(station.lowFactor).Fixed8_8(station.lowAddendMetres).U16(station.constants);
}

void Write(tBytes& out, const tTideConstants& constants, int number) {
  const size_t end = out.Size() + kTideSlot;
  const size_t count = constants.terms.size();
  out.U16(number).Fixed16_16(constants.datumFeet).U16(count).Packed(count);
  WriteTerms(out, constants.terms, count);
  out.FillTo(end);
}

void Write(tBytes& out, const tCurrentStation& station, int) {
  out.U8(station.isReference);
  for (int minutes : {station.floodBeginsMinutes, station.floodMinutes, station.ebbBeginsMinutes,
                      station.ebbMinutes}) {
    WriteTime(out, minutes);
  }
  out.Fixed8_8(station.floodRatio).Fixed8_8(station.ebbRatio);
  out.U16(station.floodDegrees).U16(station.ebbDegrees).U16(station.constants);
}

void Write(tBytes& out, const tCurrentConstants& constants, int number) {
  const size_t end = out.Size() + kCurrentSlot;
  const bool hasSecond = constants.kind != tCurrentKind::AlongAxis;
  out.U16(number).U8(constants.isHydraulic).U8(static_cast<int>(constants.kind));
  out.U16(constants.floodDegrees).U16(constants.ebbDegrees);
  out.Fixed16_16(constants.meanKnots).Fixed16_16(constants.secondMeanKnots);
  out.Packed(hasSecond ? 2 * kCurrentConstituents : kCurrentConstituents);
  WriteTerms(out, constants.terms, kCurrentConstituents);
  if (hasSecond) WriteTerms(out, constants.secondTerms, kCurrentConstituents);
  out.FillTo(end);
}

void Write(tBytes& out, const std::vector<tTerm>& terms, int year) {
  const size_t end = out.Size() + kYearSlot;
  out.U16(year).U8(0).Packed(kYearTerms);
  WriteTerms(out, terms, kYearTerms);
  out.FillTo(end);
}

void WriteTable(tBytes& out, const auto& rows, int number = 0) {
  out.Packed(rows.size());
  for (const auto& row : rows) Write(out, row, number++);
}

}  // namespace

tBytes TideSection(const tTideTables& tables) {
  tBytes out;
  WriteTable(out, tables.tideStations);
  WriteTable(out, tables.tideConstants);
  WriteTable(out, tables.currentStations);
  WriteTable(out, tables.currentConstants);
  WriteTable(out, tables.years, tables.firstYear);
  return out;
}

}  // namespace mapmaker
