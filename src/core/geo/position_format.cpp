#include "core/geo/position_format.h"

#include "core/geo/national_grid.h"
#include "core/geo/position_notation.h"
#include "core/text/number_text.h"
#include "core/unit_settings.h"

namespace {

using namespace position_notation;

struct tRules {
  const char* name;
  /** A dash for each digit; letters are direction letters, in English. */
  std::array<const char*, 3> blank;
  /** What the second of two lines begins with when three are folded; null when there are only two.
   */
  const char* indent;
  /** Whether the user's datum counts. A chart's own point and map metres are on WGS 84. */
  bool onDatum;
  tPositionWriter write;
  tPositionReader read;
};

const std::array<const char*, 3> kLongGrid = {"------- E", "------- N", ""};

// clang-format off
const tRules kRules[kPositionNotations] = {
    {"Degrees", {"N  --.-----°", "W ---.-----°", ""}, nullptr, true, WriteDegrees, ReadDegrees},
    {"Degrees/Minutes", {"N  --°--.---'", "W ---°--.---'", ""}, nullptr, true, WriteDegrees, ReadDegrees},
    {"Deg/Min/Sec", {"N  --°--'--.-\"", "W ---°--'--.-\"", ""}, nullptr, true, WriteDegrees, ReadDegrees},
    {"UTM", {"--", " ------ E", "------- N"}, "   ", true, WriteUtm, ReadUtm},
    {"MGRS (Std)", {"-----", "-----", "-----"}, "      ", true, WriteMgrs, ReadMgrs},
    {"MGRS (Std+10)", {"-----", "-----", "-----"}, "      ", true, WriteMgrs, ReadMgrs},
    {"Map Fix", {"U: ---.--", "R: ---.--", ""}, nullptr, false, WriteMapFix, ReadMapFix},
    {"Loran TD", {"------", "-----.--", "-----.--"}, "       ", true, WriteLoran, ReadLoran},
    {"British Grid", {"--", "----- E", "----- N"}, "   ", true, WriteBritish, ReadBritish},
    {"Irish Grid", {"-", "----- E", "----- N"}, "  ", true, WriteIrish, ReadIrish},
    {"Finnish Grid", kLongGrid, nullptr, true, WriteGrid, ReadGrid},
    {"German Grid", kLongGrid, nullptr, true, WriteGrid, ReadGrid},
    {"New Zealand Grid", kLongGrid, nullptr, true, WriteGrid, ReadGrid},
    {"Swedish Grid", kLongGrid, nullptr, true, WriteGrid, ReadGrid},
    {"Swiss Grid", kLongGrid, nullptr, true, WriteGrid, ReadGrid},
    {"Taiwan Grid", kLongGrid, nullptr, true, WriteGrid, ReadGrid},
    {"Greek Grid", kLongGrid, nullptr, true, WriteGrid, ReadGrid},
    {"Mercator Meter", {"---------", "---------", ""}, nullptr, false, WriteMercator, ReadMercator},
};
// clang-format on

const tRules& RulesOf(tPositionNotation notation) { return kRules[static_cast<int>(notation)]; }

/** The blank line with the direction letters of the user's language. */
tString Localised(const char* line) {
  constexpr std::pair<char, tDirection> kLetters[] = {
      {'N', tDirection::North}, {'E', tDirection::East},  {'W', tDirection::West},
      {'U', tDirection::Up},    {'R', tDirection::Right},
  };
  tString text = line;
  for (int i = 0; i < text.Length(); ++i) {
    for (const auto& [letter, direction] : kLetters) {
      if (text[i] != letter) continue;
      text[i] = DirectionLetter(direction);
      break;
    }
  }
  return text;
}

bool IsComplete(const tRules& rules, const tPositionText& text) {
  for (size_t i = 0; i < text.lines.size(); ++i) {
    const tString& line = text.lines[i];
    if (*rules.blank[i] == 0) continue;
    const bool dashIsSign = rules.read == ReadMercator;
    if (line.IsEmpty() || (!dashIsSign && line.Find('-') >= 0)) return false;
  }
  return true;
}

bool SaysTheSame(tPositionNotation notation, const tPositionText& a, const tPositionText& b) {
  const bool halvesDiffer = notation == tPositionNotation::Utm && a.northern != b.northern;
  return a.lines == b.lines && !halvesDiffer;
}

}  // namespace

std::optional<int> PositionFormatToGridIndex(tPositionNotation notation) {
  const int index = static_cast<int>(notation) - static_cast<int>(tPositionNotation::BritishGrid);
  if (index < 0 || index >= static_cast<int>(NationalGrids().size())) return std::nullopt;
  return index;
}

int32_t DatumOfNotation(tPositionNotation notation, int32_t users) {
  constexpr int32_t kGreatBritain = 132, kWales = 136;
  const auto grid = PositionFormatToGridIndex(notation);
  const bool isVariant = grid == kBritishGrid && users >= kGreatBritain && users <= kWales;
  return grid && !isVariant ? NationalGrids()[*grid].datum : users;
}

const char* PositionFormatName(tPositionNotation notation) { return RulesOf(notation).name; }

tPositionFormat::tMapFixUnit tPositionFormat::UsersMapFixUnit() {
  const bool metric = kUnitSettings.Load().distance == tDistanceUnit::Metric;
  return metric ? tMapFixUnit::Centimetres : tMapFixUnit::Inches;
}

std::optional<tPositionText> tPositionFormat::TryFormatPosition(const tLatLon& position, tUnit pad,
                                                                tPositionNotation notation) const {
  const tRules& rules = RulesOf(notation);
  const tNotation way{notation, *this};
  tLatLon shown = position;
  if (rules.onDatum) Wgs84ToDatum(way.Datum(), shown);
  tPositionText text;
  if (!rules.write(way, shown, pad, text)) return std::nullopt;
  return text;
}

tPositionText tPositionFormat::FormatPosition(const tLatLon& position, tUnit pad,
                                              tPositionNotation notation) const {
  const std::optional<tPositionText> text = TryFormatPosition(position, pad, notation);
  return text ? *text : BlankText(notation);
}

tPositionText tPositionFormat::BlankText(tPositionNotation notation) const {
  tPositionText text;
  const tRules& rules = RulesOf(notation);
  for (size_t i = 0; i < text.lines.size(); ++i) {
    text.lines[i] = Localised(rules.blank[i]);
  }
  if (notation == tPositionNotation::LoranTd) text.lines[0] = LoranPairText(*this);
  if (notation == tPositionNotation::MapFix) {
    for (int i : {0, 1}) text.lines[i] += MapFixUnitText(*this);
  }
  return text;
}

std::array<tString, 2> tPositionFormat::FormatPositionTwoLines(const tLatLon& position) const {
  const tPositionText text = FormatPosition(position);
  const auto& [first, second, third] = text.lines;
  const char* indent = RulesOf(format).indent;
  if (!indent) return {first, second};
  return {first + " " + second, indent + third};
}

std::optional<tLatLon> tPositionFormat::ParsePosition(const tPositionText& text,
                                                      const std::optional<tLatLon>& before) const {
  const tRules& rules = RulesOf(format);
  if (!IsComplete(rules, text)) return std::nullopt;
  if (before) {
    for (char pad : {' ', '0'}) {
      const auto unchanged = TryFormatPosition(*before, pad, format);
      if (unchanged && SaysTheSame(format, *unchanged, text)) return before;
    }
  }

  tPositionText typed = text;
  for (tString& line : typed.lines) line = WithDecimalPoint(line);
  const tNotation way{format, *this};
  std::optional<tLatLon> position = rules.read(way, typed, before);
  if (position && rules.onDatum) DatumToWgs84(way.Datum(), *position);
  return position;
}
