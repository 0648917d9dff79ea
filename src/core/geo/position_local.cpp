#include <algorithm>
#include <cmath>

#include "core/geo/loran.h"
#include "core/geo/position_notation.h"
#include "core/text/number_text.h"

namespace {

double UnitsPerMetre(const tPositionFormat& choices) {
  return choices.mapFixUnit == tPositionFormat::tMapFixUnit::Inches ? 1 / 0.0254 : 100;
}

std::optional<tLoranStations> Stations(const tPositionFormat& choices) {
  return LoranLookupChain(choices.loranGri, choices.loranSecondary1, choices.loranSecondary2,
                          choices.datum);
}

/** Further out, a map point has more digits than its line: two metres from the poles. */
constexpr int32_t kMostMercatorMetres = 99999999;

/** The lines are filled up with blanks, and a sign counts only in front. */
int32_t SignedNumber(tString line) {
  while (!line.IsEmpty() && line[0] == ' ') line.Delete(0, 0);
  return line.ToInt();
}

}  // namespace

tString position_notation::MapFixUnitText(const tPositionFormat& choices) {
  return choices.mapFixUnit == tPositionFormat::tMapFixUnit::Inches ? "\"" : " cm";
}

bool position_notation::WriteMapFix(const tNotation& notation, const tLatLon& position, tUnit pad,
                                    tPositionText& text) {
  const auto offset = MapFixForward(notation.choices.mapFix, tMercatorPoint(position));
  if (!offset) return false;
  const double units = UnitsPerMetre(notation.choices);
  const auto write = [&](double metres, tDirection plus, tDirection minus, tString& line) {
    constexpr double kMost = 999.99;
    const double length = metres * units;
    line = tString(notation.Letter(length >= 0 ? plus : minus)) + ": " +
           FormatDoubleString(std::abs(length), 5, 2, pad) + MapFixUnitText(notation.choices);
    return std::abs(length) <= kMost;
  };
  return write(offset->north, tDirection::Up, tDirection::Down, text.lines[0]) &&
         write(offset->east, tDirection::Right, tDirection::Left, text.lines[1]);
}

std::optional<tLatLon> position_notation::ReadMapFix(const tNotation& notation,
                                                     const tPositionText& text,
                                                     const std::optional<tLatLon>&) {
  const auto read = [&](const tString& line, tDirection minus) {
    const double metres = line.Mid(3, 8).ToDouble() / UnitsPerMetre(notation.choices);
    return line[0] == notation.Letter(minus) ? -metres : metres;
  };
  const tPlaneMetres offset{read(text.lines[1], tDirection::Left),
                            read(text.lines[0], tDirection::Down)};
  const auto point = MapFixInverse(notation.choices.mapFix, offset);
  if (!point) return std::nullopt;
  return tLatLon(*point);
}

tString position_notation::LoranPairText(const tPositionFormat& choices) {
  return PaddedIntText(choices.loranGri, 4) + tString(tUnit(choices.loranSecondary1)) +
         tString(tUnit(choices.loranSecondary2));
}

bool position_notation::WriteLoran(const tNotation& notation, const tLatLon& position, tUnit,
                                   tPositionText& text) {
  const auto stations = Stations(notation.choices);
  if (!stations) return false;
  const tTimeDifferences tds = LoranComputeTds(*stations, position);
  constexpr double kMost = 99999.99;
  const auto fits = [](double td) { return td >= 0 && td <= kMost; };
  if (!fits(tds.td1) || !fits(tds.td2)) return false;
  text.lines = {LoranPairText(notation.choices), FormatDoubleString(tds.td1, 7, 2, '0'),
                FormatDoubleString(tds.td2, 7, 2, '0')};
  return true;
}

std::optional<tLatLon> position_notation::ReadLoran(const tNotation& notation,
                                                    const tPositionText& text,
                                                    const std::optional<tLatLon>& before) {
  const auto stations = Stations(notation.choices);
  if (!stations) return std::nullopt;
  return LoranSolvePosition(*stations, {text.lines[1].ToDouble(), text.lines[2].ToDouble()},
                            before);
}

bool position_notation::WriteMercator(const tNotation&, const tLatLon& position, tUnit,
                                      tPositionText& text) {
  const tMercatorPoint point(position);
  text.lines[0] =
      FormatIntString(std::clamp(point.y, -kMostMercatorMetres, kMostMercatorMetres), 9);
  text.lines[1] = FormatIntString(point.x, 9);
  return true;
}

std::optional<tLatLon> position_notation::ReadMercator(const tNotation&, const tPositionText& text,
                                                       const std::optional<tLatLon>&) {
  const int32_t east = std::clamp(SignedNumber(text.lines[1]), -kMercatorMaxX, kMercatorMaxX);
  return tLatLon(tMercatorPoint(SignedNumber(text.lines[0]), east));
}
