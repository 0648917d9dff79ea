#include "map/chart_engine/catalogue/catalogue.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "core/embed.h"

EMBED_FILE(chartClassTable, CATALOGUE "/classes.tsv");
EMBED_FILE(chartAttributeTable, CATALOGUE "/attributes.tsv");
EMBED_FILE(chartValueTable, CATALOGUE "/values.tsv");

namespace chart {
namespace {

/** Takes what stands before the separator off the text. */
std::string_view Take(std::string_view& text, char separator = '\t') {
  const std::string_view part = text.substr(0, text.find(separator));
  text.remove_prefix(std::min(part.size() + 1, text.size()));
  return part;
}

int TakeNumber(std::string_view& row) {
  const std::string_view digits = Take(row);
  int number = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), number);
  return number;
}

void ForEachRow(const uint8_t* table, auto visit) {
  for (std::string_view text = reinterpret_cast<const char*>(table); !text.empty();) {
    const std::string_view row = Take(text, '\n');
    if (!row.starts_with('#')) visit(row);
  }
}

std::string Latin1(std::string_view utf8) {
  std::string text;
  for (size_t i = 0; i < utf8.size(); ++i) {
    const char lead = utf8[i];
    text += lead & 0x80 ? static_cast<char>(lead << 6 | (utf8[++i] & 0x3F)) : lead;
  }
  return text;
}

template <class tNumber, class tRow>
std::optional<tNumber> Find(const std::array<tRow, 256>& rows, std::string_view acronym) {
  const auto row = std::ranges::find(rows, acronym, &tRow::acronym);
  if (row == rows.end() || row == rows.begin()) return {};
  return static_cast<tNumber>(row - rows.begin());
}

struct tCatalogue {
  std::array<tClassInfo, 256> classes;
  std::array<tAttributeInfo, 256> attributes;

  tCatalogue() {
    ForEachRow(chartAttributeTable, [&](std::string_view row) {
      tAttributeInfo& info = attributes.at(TakeNumber(row));
      info.acronym = Take(row);
      info.type = Take(row).front();
      info.unit = static_cast<tUnit>(TakeNumber(row));
      info.measure = static_cast<tAttributeInfo::tMeasure>(TakeNumber(row));
      info.divisor = TakeNumber(row);
      info.caption = row;
    });
    ForEachRow(chartValueTable, [&](std::string_view row) {
      auto& values = attributes[Find<size_t>(attributes, Take(row)).value()].values;
      values.resize(TakeNumber(row));
      values.push_back(Latin1(row));
    });
    ForEachRow(chartClassTable, [&](std::string_view row) {
      tClassInfo& info = classes.at(TakeNumber(row));
      info.acronym = Take(row);
      info.group = static_cast<tGroup>(TakeNumber(row));
      info.shapes = Take(row);
      info.name = Take(row);
      info.definition = Take(row);
      while (!row.empty())
        info.attributes.push_back(Find<tAttribute>(attributes, Take(row, ' ')).value());
    });
  }
};

const tCatalogue& Catalogue() {
  static const tCatalogue catalogue;
  return catalogue;
}

}  // namespace

const tClassInfo& InfoOf(tClass objectClass) {
  return Catalogue().classes[static_cast<size_t>(objectClass)];
}

const tAttributeInfo& InfoOf(tAttribute attribute) {
  return Catalogue().attributes[static_cast<size_t>(attribute)];
}

std::optional<tClass> FindClass(std::string_view acronym) {
  return Find<tClass>(Catalogue().classes, acronym);
}

std::optional<tAttribute> FindAttribute(std::string_view acronym) {
  return Find<tAttribute>(Catalogue().attributes, acronym);
}

std::string_view ValueText(tAttribute attribute, uint8_t value) {
  const auto& values = InfoOf(attribute).values;
  if (values.empty()) return {};
  if (value == 254) return kNotAvailableText;
  if (value == 255) return kUnknownText;
  return value < values.size() ? values[value] : std::string_view();
}

std::string_view UnitName(tUnit unit) {
  constexpr std::string_view kNames[] = {"", "Minutes", "Meters", "Feet",  "Fathoms", "",
                                         "", "NM",      "Knots",  "Tonne", "Seconds"};
  const auto index = static_cast<size_t>(unit);
  return index < std::size(kNames) ? kNames[index] : "";
}

}  // namespace chart
