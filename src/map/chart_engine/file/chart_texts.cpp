#include "map/chart_engine/file/chart_texts.h"

#include "map/chart_engine/catalogue/catalogue.h"
#include "map/chart_engine/file/record.h"

namespace chart {
namespace {

std::string_view BuiltInText(uint16_t code) {
  constexpr std::string_view kFirst[] = {"ERROR TEXT (ENGLISH)", kNotAvailableText, kUnknownText};
  return code < 3 ? kFirst[code] : ValueText(tAttribute::BeaconShape, code - 2);
}

}  // namespace

bool tChartTexts::Open(size_t language) {
  constexpr uint32_t kItemSize = 7;
  languages.clear();
  ranges.clear();
  const auto table = FindRecord(*bytes, tRecord::kLanguages);
  if (!table) return false;
  tCursor in(*bytes, table->start);
  while (languages.size() < std::min<size_t>(table->Length() / kItemSize, kMostLanguages))
    languages.push_back({in.Skip(2).U8() == 1, in.U32()});
  if (!in || language >= languages.size()) {
    languages.clear();
    return false;
  }
  shown = language;
  in.Seek(languages[shown].position);
  for (std::optional<tRange> range; ranges.size() < kMostRanges && (range = NextRange(in));)
    ranges.push_back(*range);
  return true;
}

std::optional<tChartTexts::tRange> tChartTexts::NextRange(tCursor& in) const {
  for (tRecord record; (record = ReadRecord(in, bytes->Size())).Type() != tRecord::kLink;
       in.Seek(record.end)) {
    if (record.Type() != tRecord::kTexts) continue;
    const tRange range{in.U16(), in.U16(), in.Position(), record.end};
    if (in.Seek(record.end)) return range;
  }
  return {};
}

std::optional<tChartTexts::tRange> tChartTexts::Scan(uint32_t position, uint16_t code) const {
  tCursor in(*bytes, position);
  while (const auto range = NextRange(in)) {
    if (range->first <= code && code <= range->last) return range;
  }
  return {};
}

std::optional<std::string> tChartTexts::Read(const std::optional<tRange>& range,
                                             const tLanguage& language, uint16_t code,
                                             size_t longest) const {
  if (!range) return {};
  for (tCursor in(*bytes, range->start); in && in.Position() < range->end;) {
    const uint16_t found = in.U16(), length = in.U16();
    if (found != code) {
      in.Skip(length);
      continue;
    }
    const int width = language.wide ? 2 : 1;
    std::string text(std::min<size_t>(length / width, longest), 0);
    for (char& letter : text) {
      const uint32_t unit = in.Unsigned(width);
      letter = unit > 0xFF ? '?' : static_cast<char>(unit);
    }
    if (in) return text.substr(0, text.find('\0'));
  }
  return {};
}

std::optional<std::string> tChartTexts::Find(uint16_t code, size_t longest) const {
  if (code < kFirstCode) return std::string(BuiltInText(code).substr(0, longest));
  if (languages.empty()) return {};
  std::optional<tRange> range;
  const auto indexed = std::ranges::lower_bound(ranges, code, {}, &tRange::last);
  if (indexed != ranges.end()) {
    if (indexed->first <= code) range = *indexed;
  } else if (ranges.size() == kMostRanges) {
    range = Scan(ranges.back().end, code);
  }
  auto text = Read(range, languages[shown], code, longest);
  if (text || shown == 0) return text;
  return Read(Scan(languages[0].position, code), languages[0], code, longest);
}

}  // namespace chart
