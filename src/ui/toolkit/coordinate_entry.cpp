#include "ui/toolkit/coordinate_entry.h"

#include <algorithm>
#include <string_view>

#include "core/text/number_text.h"
#include "core/text/translate.h"

namespace {

struct tLineLook {
  const char* name = "";
  /** The places that are not digits, from the first on, as letters of kSets; '.' is what it is. */
  std::string_view marks = "";
};

struct tNotationLook {
  tPositionNotation last;  // of those that look like this
  tLineLook lines[3];
};

// clang-format off
constexpr tNotationLook kLooks[] = {
    {tPositionNotation::DegreesMinutesSeconds, {{"Latitude", "N"}, {"Longitude", "W"}}},
    {tPositionNotation::Utm,            {{"Zone"}, {"Easting"}, {"Northing"}}},
    {tPositionNotation::MgrsOldRows,    {{"Zone", "..bcr"}, {"Easting"}, {"Northing"}}},
    {tPositionNotation::MapFix,         {{"Up/Down", "U"}, {"Right/Left", "R"}}},
    {tPositionNotation::LoranTd,        {{"Chain"}, {"TD 1"}, {"TD 2"}}},
    {tPositionNotation::IrishGrid,      {{"Zone", "gg"}, {"Easting"}, {"Northing"}}},
    {tPositionNotation::GreekGrid,      {{"Easting"}, {"Northing"}}},
    {tPositionNotation::MercatorMetres, {{"Northing", "s"}, {"Easting", "s"}}},
};

constexpr struct { char mark; tCharacterSet set; } kSets[] = {
    {'N', tCharacterSet::NorthSouth},  {'W', tCharacterSet::WestEast},
    {'U', tCharacterSet::UpDown},      {'R', tCharacterSet::RightLeft},
    {'b', tCharacterSet::GridBands},   {'c', tCharacterSet::GridColumns},
    {'r', tCharacterSet::GridRows},    {'g', tCharacterSet::GridLetters},
    {'s', tCharacterSet::Sign},
};
// clang-format on

const tNotationLook& LookOf(tPositionNotation notation) {
  return *std::find_if(std::begin(kLooks), std::end(kLooks) - 1,
                       [&](auto& look) { return notation <= look.last; });
}

}  // namespace

tCoordinateEntry::tCoordinateEntry(const tRect& place, int line)
    : tTextEntry(place), line(std::clamp(line, 0, 2)) {}

void tCoordinateEntry::SetFormat(const tPositionFormat& format) {
  const tLineLook& look = LookOf(format.format).lines[line];
  const tString blank = format.BlankText().lines[line];
  std::vector<tPlace> to;
  for (int i = 0; i < blank.Length(); ++i) {
    tPlace place{std::nullopt, blank[i]};
    if (blank[i] == tUnit('-')) place.set = tCharacterSet::Digits;
    for (const auto& [mark, set] : kSets) {
      if (i < static_cast<int>(look.marks.size()) && look.marks[i] == mark) place.set = set;
    }
    to.push_back(place);
  }
  SetPlaces(std::move(to));
  SetText(blank);
  SetVisible(!blank.IsEmpty());
  SetLabel(Tr(look.name));
}

void tCoordinateEntry::SetPosition(const tPositionText& text) {
  SetText(text.lines[line]);
  if (places.empty() || places[0].set != tCharacterSet::Sign) return;
  // The sign has a place of its own, in front of all digits.
  const bool negative = content.Find('-') >= 0;
  content = tString(negative ? "-" : "+") +
            PaddedIntText(std::abs(content.ToInt()), static_cast<int>(places.size()) - 1);
}

void tCoordinateEntry::ClearDigits() {
  for (int i = 0; i < content.Length(); ++i) {
    if (places[i].fixed == tUnit('-') && places[i].set != tCharacterSet::Sign) content[i] = '-';
  }
}

tString tCoordinateEntry::GetText() const {
  tString text = content;
  text.ReplaceUnit('+', ' ');
  return text;
}

tString tCoordinateEntry::Shown() const {
  tString text = GetText();
  while (!text.IsEmpty() && text[0] == tUnit(' ')) text.Delete(0, 0);
  return text;
}
