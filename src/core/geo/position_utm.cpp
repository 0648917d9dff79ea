#include <algorithm>
#include <cmath>
#include <string_view>

#include "core/geo/position_notation.h"
#include "core/geo/utm.h"
#include "core/text/number_text.h"

namespace {

/** Without I and O, which look like digits. */
constexpr std::string_view kLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ";
constexpr int32_t kSquare = 100000;

/** The bands are 8 degrees high from 80 degrees south on; the last one goes on to 84 degrees. */
constexpr int kFirstBand = 2, kLastBand = 21;

int BandOf(const tLatLon& position) {
  // Whole degrees come out of radians with some dust on them.
  const double bands = (position.lat * kDegreesPerRadian + 80) / 8 + 1e-9;
  return std::min(kFirstBand + static_cast<int>(std::floor(bands)), kLastBand);
}

/** Whole metres may lie just over the edge of the band that they were written in. */
bool IsInBand(double lat, int band) {
  constexpr double kMetre = 1 / 6.3e6;
  const double south = (band * 8 - 96) * kRadiansPerDegree;
  const double height = (band == kLastBand ? 12 : 8) * kRadiansPerDegree;
  return lat > south - kMetre && lat < south + height + kMetre;
}

/** Rows repeat after 20 letters, and start at another letter in every other zone. */
int FirstRow(const tNotation& notation, int zone) {
  const int older = notation.which == tPositionNotation::MgrsOldRows ? 10 : 0;
  return (zone % 2 == 0 ? 5 : 0) + older;
}

int FirstColumn(int zone) { return (zone - 1) % 3 * 8; }

int LetterIndex(tUnit unit) {
  const size_t index = unit.page == 0 ? kLetters.find(static_cast<char>(unit.code)) : kLetters.npos;
  return index == kLetters.npos ? -1 : static_cast<int>(index);
}

}  // namespace

bool position_notation::WriteUtm(const tNotation& notation, const tLatLon& position, tUnit,
                                 tPositionText& text) {
  const auto utm = UtmForward(notation.Ellipsoid(), position);
  if (!utm) return false;
  text.northern = utm->northern;
  text.lines[0] = PaddedIntText(utm->zone, 2);
  text.lines[1] =
      " " + PaddedIntText(utm->easting, 6) + " " + tString(notation.Letter(tDirection::East));
  text.lines[2] =
      PaddedIntText(utm->northing, 7) + " " + tString(notation.Letter(tDirection::North));
  return true;
}

std::optional<tLatLon> position_notation::ReadUtm(const tNotation& notation,
                                                  const tPositionText& text,
                                                  const std::optional<tLatLon>&) {
  const int32_t zone = text.lines[0].ToInt();
  if (zone < 1 || zone > 60) return std::nullopt;
  const tLatLon position = UtmInverse(
      notation.Ellipsoid(), {text.lines[1].Mid(1, 6).ToInt(), text.lines[2].Mid(0, 6).ToInt(),
                             static_cast<int16_t>(zone), text.northern});
  if (!IsInUtmZone(position, zone)) return std::nullopt;
  return position;
}

bool position_notation::WriteMgrs(const tNotation& notation, const tLatLon& position, tUnit,
                                  tPositionText& text) {
  const auto utm = UtmForward(notation.Ellipsoid(), position);
  if (!utm) return false;
  const int column = utm->easting / kSquare - 1 + FirstColumn(utm->zone);
  const int row = (utm->northing / kSquare + FirstRow(notation, utm->zone)) % 20;
  const char letters[] = {kLetters[BandOf(position)], kLetters[column], kLetters[row], 0};
  text.lines[0] = PaddedIntText(utm->zone, 2) + letters;
  text.lines[1] = PaddedIntText(utm->easting % kSquare, 5);
  text.lines[2] = PaddedIntText(utm->northing % kSquare, 5);
  return true;
}

std::optional<tLatLon> position_notation::ReadMgrs(const tNotation& notation,
                                                   const tPositionText& text,
                                                   const std::optional<tLatLon>&) {
  const tString& square = text.lines[0];
  const int32_t zone = square.Mid(0, 1).ToInt();
  if (zone < 1 || zone > 60 || square.Length() < 5) return std::nullopt;
  const int band = LetterIndex(square[2]);
  const int column = LetterIndex(square[3]) - FirstColumn(zone);
  const int letter = LetterIndex(square[4]);
  if (band < kFirstBand || band > kLastBand || column < 0 || column >= 8) return std::nullopt;
  if (letter < 0 || letter >= 20) return std::nullopt;

  const int row = (letter + 40 - FirstRow(notation, zone)) % 20;
  const int32_t easting = text.lines[1].ToInt() + (column + 1) * kSquare;
  // The row letter comes again every 2000 km; the band tells which one is meant. Nearer to the
  // poles than the grid goes, the projection would answer with anything.
  constexpr int32_t kReach = 94 * kSquare;
  for (int32_t north = text.lines[2].ToInt() + (row - 100) * kSquare; north < kReach;
       north += 20 * kSquare) {
    if (north < -kReach) continue;
    const tLatLon position =
        UtmInverse(notation.Ellipsoid(), {easting, north, static_cast<int16_t>(zone), true});
    if (!IsInBand(position.lat, band)) continue;
    if (!IsInUtmZone(position, zone)) return std::nullopt;
    return position;
  }
  return std::nullopt;
}
