#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>

#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "core/text/text_line.h"
#include "core/text/utf8.h"
#include "map/database/poi_overlays.h"
#include "nav/gps/position_report.h"
#include "storage/file_reader.h"
#include "userdata/user_symbols.h"

namespace {

enum class tColumn { Longitude, Latitude, Name, Comment, Elevation, Symbol, RoadName, Ignored };
using enum tColumn;

/** Of a list. What goes on longer is something else. */
constexpr std::size_t kLongestLine = 65536;
/** Letters; with its road, a name always finds room in a tPoiBlock. */
constexpr int kLongestName = 1000;
constexpr std::string_view kBlanks = " \t";  // mean nothing round a field and its quotes

constexpr std::pair<std::string_view, tColumn> kHeadings[] = {
    {"longitude", Longitude}, {"latitude", Latitude},   {"name", Name},
    {"comment", Comment},     {"elevation", Elevation}, {"altitude", Elevation},
    {"symbol", Symbol},       {"roadname", RoadName},   {"highway", RoadName}};

/** Lists of speed cameras tell their kinds in the names. The first that matches counts. */
constexpr std::pair<const char*, int> kCameras[] = {{"REDLIGHT", 10017}, {"SPECS", 10070},
                                                    {"GATSO", 10016},    {"MOBILE", 10016},
                                                    {"TEMP", 10016},     {"TRUVELO", 10016}};

/** Where numbers have decimal commas, spreadsheets put semicolons between the columns: then the first
 *  one follows a heading or a longitude. */
char SeparatorOf(std::string_view firstLine) {
  const std::size_t semicolon = firstLine.find(';');
  if (semicolon == firstLine.npos) return ',';
  return std::ranges::count(firstLine.substr(0, semicolon), ',') > 1 ? ',' : ';';
}

enum class tPart { FieldStart, Plain, Quoted, QuoteWithin };

tPart PartBehind(tPart part, char letter, char separator) {
  using enum tPart;
  const bool isAroundQuotes = part == FieldStart || part == QuoteWithin;
  if (isAroundQuotes && kBlanks.find(letter) != kBlanks.npos) return part;
  if (letter == '"') {
    return isAroundQuotes ? Quoted : part == Quoted ? QuoteWithin : Plain;
  }
  return part == Quoted ? Quoted : letter == separator ? FieldStart : Plain;
}

/** Empty at the end of the file only. A field in quotes may have line breaks, which become blanks; but
 *  quotes that nobody closes end with their line. */
std::string ReadLine(tFileReader& in, char separator) {
  std::string line;
  tPart part = tPart::FieldStart;
  struct {
    std::size_t length = 0;
    std::int32_t nextLine = 0;
    bool isThere = false;
  } firstBreak;  // of the field
  while (line.size() < kLongestLine && in.Position() < in.Size()) {
    unsigned char letter = 0;
    in.ReadUInt8(letter);
    if (in.IsClosed()) return {};
    const bool isBreak = letter == '\r' || letter == '\n';
    if (line.empty() || isBreak) KernelSafePoint();  // either may go on for ever
    if (line.empty() && std::isspace(letter)) continue;
    if (isBreak && part != tPart::Quoted) return line;
    if (isBreak && !firstBreak.isThere) firstBreak = {line.size(), in.Position(), true};
    part = PartBehind(part, static_cast<char>(letter), separator);
    if (part == tPart::FieldStart) firstBreak.isThere = false;
    if (part == tPart::Plain && firstBreak.isThere) break;  // that quote did not close the field
    if (!isBreak || !line.ends_with(' ')) line += isBreak ? ' ' : static_cast<char>(letter);
  }
  if (firstBreak.isThere && part != tPart::QuoteWithin) {
    line.resize(firstBreak.length);
    in.Seek(firstBreak.nextLine);
  }
  return line;
}

std::string_view WithoutBlanksAround(std::string_view field) {
  field.remove_prefix(std::min(field.find_first_not_of(kBlanks), field.size()));
  return field.substr(0, field.find_last_not_of(kBlanks) + 1);
}

/** Where the field ends with which a line begins: behind its quotes when it has them round it. Two in a
 *  row are one that belongs to the text. */
std::size_t EndOfField(std::string_view line, char separator) {
  const std::size_t first = line.find_first_not_of(kBlanks);
  for (std::size_t i = first + 1; first < line.size() && line[first] == '"' && i < line.size();
       ++i) {
    if (line[i] != '"') continue;
    const std::size_t next = std::min(line.find_first_not_of(kBlanks, i + 1), line.size());
    if (next == line.size() || line[next] == separator) return next;
    if (next == i + 1 && line[next] == '"') ++i;
  }
  return std::min(line.find(separator), line.size());
}

std::vector<std::string> SplitFields(std::string_view line, char separator) {
  std::vector<std::string> fields;
  for (bool isLast = false; !isLast;) {
    const std::size_t end = EndOfField(line, separator);
    std::string_view text = WithoutBlanksAround(line.substr(0, end));
    const bool isQuoted = text.size() > 1 && text.starts_with('"') && text.ends_with('"');
    if (isQuoted) text = WithoutBlanksAround(text.substr(1, text.size() - 2));
    std::string& field = fields.emplace_back(text);
    for (std::size_t i = 0; isQuoted && (i = field.find("\"\"", i)) != field.npos; ++i) {
      field.erase(i, 1);
    }
    isLast = end == line.size();
    line.remove_prefix(std::min(end + 1, line.size()));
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

/** With a decimal point or comma whatever the PC's language; what stands behind the number is left. */
std::optional<double> TakeNumber(std::string_view& field) {
  if (field.starts_with('+')) field.remove_prefix(1);
  std::string text(field);
  std::ranges::replace(text, ',', '.');
  double number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  field.remove_prefix(end - text.data());
  return error == std::errc() ? std::optional(number) : std::nullopt;
}

/** Nothing when it is anything but a number: half a number is another place. */
std::optional<double> DegreesOf(std::string_view field) {
  const std::optional<double> degrees = TakeNumber(field);
  return field.empty() && degrees && std::abs(*degrees) < 180 ? degrees : std::nullopt;
}

tString NameOf(std::string_view field) {
  tString name = FieldText(field);
  name.Truncate(kLongestName);
  return name;
}

std::optional<tPoiRecord> ParsePoint(std::string_view line, char separator,
                                     const std::vector<tColumn>& columns) {
  tPoiRecord point;
  std::optional<double> latitude, longitude;
  const std::vector<std::string> fields = SplitFields(line, separator);
  for (std::size_t i = 0; i < std::min(fields.size(), columns.size()); ++i) {
    std::string_view field = fields[i];
    if (columns[i] == Longitude) longitude = DegreesOf(field);
    if (columns[i] == Latitude) latitude = DegreesOf(field);
    if (columns[i] == Name) point.name = NameOf(field);
    if (columns[i] == RoadName) point.roadName = NameOf(field);
    if (columns[i] == Symbol) point.symbol = SymbolCodeFromName(field);
    if (columns[i] == Elevation && !field.empty()) {
      point.elevationFeet = RoundToInt32(TakeNumber(field).value_or(0) * kFeetPerMetre);
    }
  }
  if (!latitude || !longitude) return std::nullopt;
  point.position = tMercatorPoint(tLatLon::Degrees(*latitude, *longitude));
  for (const auto& [word, symbol] : kCameras) {
    if (point.symbol == kNoUserSymbol && point.name.FindString(word) >= 0) point.symbol = symbol;
  }
  return point;
}

}  // namespace

void ReadPoiCsv(tFileReader& in, const std::function<bool(const tPoiRecord&)>& keep) {
  std::string line = ReadLine(in, ',');
  if (line.starts_with(kByteOrderMark)) line.erase(0, kByteOrderMark.size());
  if (line.empty()) line = ReadLine(in, ',');
  const char separator = SeparatorOf(line);
  std::vector<tColumn> columns;
  for (const std::string& heading : SplitFields(line, separator)) {
    columns.push_back(ColumnOf(heading));
  }
  if (std::ranges::count(columns, Ignored) == std::ssize(columns)) {
    columns = {Longitude, Latitude, Name, Comment, Elevation, Symbol, RoadName};
  } else {
    line = ReadLine(in, separator);
  }
  for (; !line.empty(); line = ReadLine(in, separator)) {
    const std::optional<tPoiRecord> point = ParsePoint(line, separator, columns);
    if (point && !keep(*point)) return;
  }
}
