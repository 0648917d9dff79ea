#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>

#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "core/text/utf8.h"
#include "map/database/poi_overlays.h"
#include "nav/gps/position_report.h"
#include "storage/file_reader.h"
#include "userdata/user_symbols.h"

namespace {

enum class tColumn { Longitude, Latitude, Name, Comment, Elevation, Symbol, RoadName, Ignored };
using enum tColumn;

constexpr std::size_t kLongestLine = 1024, kMostColumns = 10;
/** Spreadsheets write it before the first field. */
constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

constexpr std::pair<std::string_view, tColumn> kHeadings[] = {
    {"longitude", Longitude}, {"latitude", Latitude},   {"name", Name},
    {"comment", Comment},     {"elevation", Elevation}, {"altitude", Elevation},
    {"symbol", Symbol},       {"roadname", RoadName},   {"highway", RoadName}};

/** Lists of speed cameras tell their kinds in the names. The first that matches counts. */
constexpr std::pair<const char*, int> kCameras[] = {{"REDLIGHT", 10017}, {"SPECS", 10070},
                                                    {"GATSO", 10016},    {"MOBILE", 10016},
                                                    {"TEMP", 10016},     {"TRUVELO", 10016}};

/** Empty at the end of the file only. */
std::string ReadLine(tFileReader& in) {
  std::string line;
  while (line.size() < kLongestLine && in.Position() < in.Size()) {
    if (line.empty()) KernelSafePoint();  // blank space may go on for ever, a line does not
    unsigned char letter = 0;
    in.ReadUInt8(letter);
    if (in.IsClosed()) return {};
    if (line.empty() && std::isspace(letter)) continue;
    if (letter == '\r' || letter == '\n') break;
    line += static_cast<char>(letter);
  }
  return line;
}

/** Behind the quotes round the field that begins there; npos when it has none. Two in a row are one
 *  that belongs to the text. */
std::size_t EndOfQuotes(std::string_view line, std::size_t start) {
  if (start >= line.size() || line[start] != '"') return line.npos;
  for (std::size_t i = start + 1; i < line.size(); ++i) {
    if (line[i] != '"') continue;
    if (i + 1 == line.size() || line[i + 1] == ',') return i + 1;
    if (line[i + 1] == '"') ++i;
  }
  return line.npos;
}

std::vector<std::string> SplitFields(std::string_view line) {
  std::vector<std::string> fields;
  for (std::size_t start = 0; start <= line.size() && fields.size() < kMostColumns;) {
    std::size_t end = EndOfQuotes(line, start);
    const bool isQuoted = end != line.npos;
    if (!isQuoted) end = std::min(line.find(',', start), line.size());
    std::string& field =
        fields.emplace_back(line.substr(start + isQuoted, end - start - 2 * isQuoted));
    for (std::size_t i = 0; isQuoted && (i = field.find("\"\"", i)) != field.npos; ++i) {
      field.erase(i, 1);
    }
    start = end + 1;
  }
  return fields;
}

tColumn ColumnOf(std::string_view heading) {
  const auto lower = [](unsigned char letter) { return static_cast<char>(std::tolower(letter)); };
  for (const auto& [key, column] : kHeadings) {
    if (std::ranges::equal(heading, key, {}, lower)) return column;
  }
  return Ignored;
}

/** With a decimal point whatever the PC's language; 0 when it is no number. */
double NumberOf(std::string_view field) {
  field.remove_prefix(std::min(field.find_first_not_of(" \t+"), field.size()));
  double number = 0;
  std::from_chars(field.data(), field.data() + field.size(), number);
  return number;
}

std::optional<tPoiRecord> ParsePoint(std::string_view line, const std::vector<tColumn>& columns) {
  tPoiRecord point;
  double latitude = 0, longitude = 0;
  const std::vector<std::string> fields = SplitFields(line);
  for (std::size_t i = 0; i < std::min(fields.size(), columns.size()); ++i) {
    const std::string_view field = fields[i];
    if (columns[i] == Longitude) longitude = NumberOf(field);
    if (columns[i] == Latitude) latitude = NumberOf(field);
    if (columns[i] == Name) point.name = PoiText(field);
    if (columns[i] == RoadName) point.roadName = PoiText(field);
    if (columns[i] == Symbol) point.symbol = SymbolCodeFromName(field);
    if (columns[i] == Elevation && !field.empty()) {
      point.elevationFeet = RoundToInt32(NumberOf(field) * kFeetPerMetre);
    }
  }
  if (!(std::abs(latitude) < 180 && std::abs(longitude) < 180)) return std::nullopt;
  point.position = tMercatorPoint(tLatLon::Degrees(latitude, longitude));
  for (const auto& [word, symbol] : kCameras) {
    if (point.symbol == kNoUserSymbol && point.name.FindString(word) >= 0) point.symbol = symbol;
  }
  return point;
}

}  // namespace

tString PoiText(std::string_view bytes) {
  for (std::string_view rest = bytes; !rest.empty();) {
    const std::string_view before = rest;
    const bool isAscii = TakeCodePoint(rest) < 0x80;
    if (!isAscii && before.size() - rest.size() == 1) return tString::FromMarkupText(bytes);
  }
  return tString(bytes);
}

void ReadPoiCsv(tFileReader& in, const std::function<bool(const tPoiRecord&)>& keep) {
  std::string line = ReadLine(in);
  if (line.starts_with(kByteOrderMark)) line.erase(0, kByteOrderMark.size());
  if (line.empty()) line = ReadLine(in);
  std::vector<tColumn> columns;
  for (const std::string& heading : SplitFields(line)) columns.push_back(ColumnOf(heading));
  if (std::ranges::count(columns, Ignored) == std::ssize(columns)) {
    columns = {Longitude, Latitude, Name, Comment, Elevation, Symbol, RoadName};
  } else {
    line = ReadLine(in);
  }
  for (; !line.empty(); line = ReadLine(in)) {
    const std::optional<tPoiRecord> point = ParsePoint(line, columns);
    if (point && !keep(*point)) return;
  }
}
