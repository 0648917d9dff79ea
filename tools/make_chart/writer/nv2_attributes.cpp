#include "make_chart/writer/nv2_attributes.h"

#include <cmath>

#include "map/chart_engine/catalogue/catalogue.h"

namespace chartmaker {
namespace {

struct tNumberType {
  std::string_view letters;
  int width;
  int64_t least, notAvailable;
};
/** The value below `notAvailable` stands for an unknown one. */
constexpr tNumberType kNumberTypes[] = {{"E", 1, 0, UINT8_MAX},
                                        {"JO", 2, 0, UINT16_MAX},
                                        {"HN", 2, INT16_MIN, INT16_MAX},
                                        {"KP", 4, 0, UINT32_MAX},
                                        {"MI", 4, INT32_MIN, INT32_MAX}};
constexpr int kNoList = 255;
constexpr int kNoText = 1;

tAttributeMask Bit(size_t place) { return tAttributeMask{1} << (63 - place); }

const tNumberType* NumberTypeOf(char letter) {
  for (const tNumberType& type : kNumberTypes) {
    if (type.letters.find(letter) != std::string_view::npos) return &type;
  }
  return nullptr;
}

/** Nothing if the type cannot hold it. */
std::optional<int64_t> Stored(const tAttributes& attributes, const chart::tAttributeInfo& info) {
  const tNumberType& type = *NumberTypeOf(info.type);
  const double value = attributes.Number(info.acronym).value_or(NAN) * std::max(info.divisor, 1);
  const bool isDepth = info.measure == chart::tAttributeInfo::tMeasure::Depth;
  const double whole = isDepth ? std::floor(value + 1e-6) : std::round(value);
  if (whole >= type.least && whole < type.notAvailable - 1) return static_cast<int64_t>(whole);
  return {};
}

std::vector<double> StoredList(const tAttributes& attributes, std::string_view acronym) {
  std::vector<double> list = attributes.List(acronym);
  std::erase_if(list, [](double value) { return !(value >= 0 && value <= UINT8_MAX); });
  list.resize(std::min<size_t>(list.size(), kNoList - 2));
  return list;
}

bool CanStore(const tAttributes& attributes, const chart::tAttributeInfo& info) {
  if (attributes.Text(info.acronym).empty()) return false;
  if (NumberTypeOf(info.type)) return Stored(attributes, info).has_value();
  if (info.type == 'L') return !StoredList(attributes, info.acronym).empty();
  return info.type == 'T' || info.type == 'B' || info.type == 'D';
}

void AddValue(tBytes& bytes, const tAttributes& attributes, const chart::tAttributeInfo& info,
              tTextPool& texts) {
  const std::string text = attributes.Text(info.acronym);
  if (const tNumberType* type = NumberTypeOf(info.type)) {
    AddCount(bytes, Stored(attributes, info).value_or(type->notAvailable), type->width);
  } else if (info.type == 'L') {
    const std::vector<double> list = StoredList(attributes, info.acronym);
    bytes.U8(list.empty() ? kNoList : list.size());
    for (const double value : list) bytes.U8(value);
  } else if (info.type == 'D') {
    AddCharacters(bytes, text);
  } else {
    bytes.U16(text.empty() ? kNoText : texts.CodeOf(text));
  }
}

}  // namespace

tAttributeMask MaskOf(const tFeature& feature) {
  const auto& list = chart::InfoOf(feature.Class()).attributes;
  tAttributeMask mask = 0;
  for (size_t place = 0; place < list.size(); ++place) {
    if (CanStore(feature.attributes, chart::InfoOf(list[place]))) mask |= Bit(place);
  }
  return mask;
}

tBytes AttributeValues(const tFeature& feature, tAttributeMask mask, tTextPool& texts) {
  const auto& list = chart::InfoOf(feature.Class()).attributes;
  tBytes bytes;
  for (size_t place = 0; place < list.size(); ++place) {
    if (mask & Bit(place)) AddValue(bytes, feature.attributes, chart::InfoOf(list[place]), texts);
  }
  return bytes;
}

}  // namespace chartmaker
