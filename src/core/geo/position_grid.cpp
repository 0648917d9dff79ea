#include <string_view>

#include "core/geo/national_grid.h"
#include "core/geo/position_notation.h"
#include "core/text/number_text.h"

namespace {

/** Five by five squares, from the south-western one eastward and then up. */
constexpr std::string_view kSquares = "VWXYZQRSTULMNOPFGHJKABCDE";
constexpr int32_t kSmall = 100000, kLarge = 500000;

std::optional<tGridCoordinate> Coordinate(const tNotation& notation, const tLatLon& position) {
  return GridForward(notation.Ellipsoid(), *PositionFormatToGridIndex(notation.which), position);
}

std::optional<tLatLon> Position(const tNotation& notation, const tGridCoordinate& coordinate) {
  return GridInverse(notation.Ellipsoid(), *PositionFormatToGridIndex(notation.which), coordinate);
}

/** The letter of a square, counted from that of the south-western corner. */
char SquareLetter(const tGridCoordinate& coordinate, int32_t size, int corner = 0) {
  const int index = corner + coordinate.northing / size * 5 + coordinate.easting / size;
  return kSquares[index];
}

/** Moves the coordinate into the square of a letter; false for no letter of the grid. */
bool MoveToSquare(tUnit letter, int32_t size, tGridCoordinate& coordinate) {
  const size_t index =
      letter.page == 0 ? kSquares.find(static_cast<char>(letter.code)) : kSquares.npos;
  if (index == kSquares.npos) return false;
  coordinate.easting += static_cast<int32_t>(index % 5) * size;
  coordinate.northing += static_cast<int32_t>(index / 5) * size;
  return true;
}

void WriteCoordinate(const tNotation& notation, const tGridCoordinate& coordinate, int digits,
                     tString& east, tString& north) {
  east =
      PaddedIntText(coordinate.easting, digits) + " " + tString(notation.Letter(tDirection::East));
  north = PaddedIntText(coordinate.northing, digits) + " " +
          tString(notation.Letter(tDirection::North));
}

tGridCoordinate InSquare(const tGridCoordinate& coordinate) {
  return {coordinate.easting % kSmall, coordinate.northing % kSmall};
}

}  // namespace

bool position_notation::WriteBritish(const tNotation& notation, const tLatLon& position, tUnit,
                                     tPositionText& text) {
  const auto coordinate = Coordinate(notation, position);
  if (!coordinate) return false;
  constexpr int kSouthWest = kSquares.find('S');
  const tGridCoordinate inLarge{coordinate->easting % kLarge, coordinate->northing % kLarge};
  const char letters[] = {SquareLetter(*coordinate, kLarge, kSouthWest),
                          SquareLetter(inLarge, kSmall), 0};
  text.lines[0] = letters;
  WriteCoordinate(notation, InSquare(*coordinate), 5, text.lines[1], text.lines[2]);
  return true;
}

std::optional<tLatLon> position_notation::ReadBritish(const tNotation& notation,
                                                      const tPositionText& text,
                                                      const std::optional<tLatLon>&) {
  if (text.lines[0].Length() < 2) return std::nullopt;
  // The large squares begin west and south of the country.
  tGridCoordinate coordinate{text.lines[1].ToInt() - 2 * kLarge, text.lines[2].ToInt() - kLarge};
  if (!MoveToSquare(text.lines[0][0], kLarge, coordinate)) return std::nullopt;
  if (!MoveToSquare(text.lines[0][1], kSmall, coordinate)) return std::nullopt;
  return Position(notation, coordinate);
}

bool position_notation::WriteIrish(const tNotation& notation, const tLatLon& position, tUnit,
                                   tPositionText& text) {
  const auto coordinate = Coordinate(notation, position);
  // On its outer edge the grid has metres but no letter any more.
  if (!coordinate || coordinate->easting >= kLarge || coordinate->northing >= kLarge) return false;
  text.lines[0] = tString(tUnit(SquareLetter(*coordinate, kSmall)));
  WriteCoordinate(notation, InSquare(*coordinate), 5, text.lines[1], text.lines[2]);
  return true;
}

std::optional<tLatLon> position_notation::ReadIrish(const tNotation& notation,
                                                    const tPositionText& text,
                                                    const std::optional<tLatLon>&) {
  tGridCoordinate coordinate{text.lines[1].ToInt(), text.lines[2].ToInt()};
  if (!MoveToSquare(text.lines[0][0], kSmall, coordinate)) return std::nullopt;
  return Position(notation, coordinate);
}

bool position_notation::WriteGrid(const tNotation& notation, const tLatLon& position, tUnit,
                                  tPositionText& text) {
  const auto coordinate = Coordinate(notation, position);
  if (!coordinate) return false;
  WriteCoordinate(notation, *coordinate, 7, text.lines[0], text.lines[1]);
  return true;
}

std::optional<tLatLon> position_notation::ReadGrid(const tNotation& notation,
                                                   const tPositionText& text,
                                                   const std::optional<tLatLon>&) {
  return Position(notation, {text.lines[0].Mid(0, 6).ToInt(), text.lines[1].Mid(0, 6).ToInt()});
}
