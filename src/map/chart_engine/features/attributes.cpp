#include "map/chart_engine/features/attributes.h"

#include "map/chart_engine/catalogue/catalogue.h"

namespace chart {
namespace {

/** How a value begins. The mark for "unknown" lies next to that for "not available". */
struct tCoding {
  std::string_view types;
  size_t width;
  uint32_t notAvailable, unknown;
  enum { kNumber, kSigned, kChoice, kCount } kind = kNumber;
};

constexpr tCoding kCodings[] = {
    {"E", 1, 0xFF, 0xFE, tCoding::kChoice},
    {"LAS", 1, 0xFF, 0xFE, tCoding::kCount},
    {"TBG", 2, 1, 2},
    {"JO", 2, 0xFFFF, 0xFFFE},
    {"HN", 2, 0x7FFF, 0x7FFE, tCoding::kSigned},
    {"KP", 4, 0xFFFFFFFF, 0xFFFFFFFE},
    {"MI", 4, 0x7FFFFFFF, 0x7FFFFFFE, tCoding::kSigned},
};

constexpr char kPlacementType = 'D';
constexpr uint8_t kAsBefore = 0xFF;
constexpr size_t kPlacementSize = 5;

size_t PlacementSize(uint8_t flags) { return flags == kAsBefore ? 1 : kPlacementSize; }

tPlacement Unpack(std::span<const uint8_t> item) {
  const int flags = item[0], word = LoadLittle<uint16_t>(&item[1]);
  return {.alignment = flags & 15,
          .hidden = (flags & 0x10) != 0,
          .direction = flags >> 5 & 3,
          .dotted = (flags & 0x80) != 0,
          .rotation = word & 0x1FF,
          .size = word >> 9 & 31,
          .offset = {static_cast<int8_t>(item[3]), static_cast<int8_t>(item[4])}};
}

}  // namespace

void tAttributes::Use(const tLayer& itsLayer, const tFeature& of) {
  layer = &itsLayer;
  feature = &of;
  decoded = false;
}

int tAttributes::Levels() const {
  return std::max(feature->highestLevel - feature->lowestLevel + 1, 0);
}

std::optional<tValue> tAttributes::Take(tAttribute attribute,
                                        std::span<const uint8_t>& rest) const {
  const tAttributeInfo& info = InfoOf(attribute);
  tValue value;
  value.attribute = attribute;
  value.unit = info.unit == tUnit::Metres && layer->unit != tUnit::None ? layer->unit : info.unit;
  size_t size = 0;
  if (info.type == kPlacementType) {
    for (int level = 0; level < Levels(); ++level)
      size += size < rest.size() ? PlacementSize(rest[size]) : 1;
  } else {
    const auto coding = std::ranges::find_if(
        kCodings, [&](const tCoding& c) { return c.types.find(info.type) != c.types.npos; });
    if (coding == std::end(kCodings) || rest.size() < coding->width) return {};
    uint32_t stored = 0;
    for (size_t i = 0; i < coding->width; ++i) stored |= uint32_t{rest[i]} << 8 * i;
    if (stored == coding->notAvailable) value.state = tValue::tState::NotAvailable;
    if (stored == coding->unknown) value.state = tValue::tState::Unknown;
    const int spare = 32 - 8 * static_cast<int>(coding->width);
    value.number = coding->kind == tCoding::kSigned ? double(int32_t(stored << spare) >> spare)
                                                    : double(stored);
    if (info.divisor != 0) value.number /= info.divisor;
    if (coding->kind == tCoding::kChoice) {
      size = 1;
    } else {
      rest = rest.subspan(coding->width);
      if (coding->kind == tCoding::kCount && value.state == tValue::tState::Known) size = stored;
    }
  }
  if (size > rest.size()) return {};
  value.bytes = rest.first(size);
  rest = rest.subspan(size);
  return value;
}

void tAttributes::Decode() {
  constexpr uint32_t kLongestBlock = 64 * 256;
  decoded = true;
  values.clear();
  block.resize(std::min(feature->attributeBytes, kLongestBlock));
  tCursor in(bytes, feature->attributes);
  in.Read(block);
  if (!in) return;
  std::span<const uint8_t> rest = block;
  uint64_t stored = layer->StoredBy(feature->objectClass);
  for (const tAttribute attribute : InfoOf(feature->objectClass).attributes) {
    const bool isStored = stored >> 63;
    stored <<= 1;
    if (!isStored) continue;
    const auto value = Take(attribute, rest);
    if (!value) return;
    values.push_back(*value);
  }
}

std::span<const tValue> tAttributes::All() {
  if (!decoded) Decode();
  return values;
}

const tValue* tAttributes::Find(tAttribute attribute) {
  const auto all = All();
  const auto value = std::ranges::find(all, attribute, &tValue::attribute);
  return value == all.end() ? nullptr : &*value;
}

std::span<const uint8_t> tAttributes::Choices(tAttribute attribute) {
  const tValue* value = Find(attribute);
  if (!value || value->state != tValue::tState::Known) return {};
  return value->bytes;
}

int tAttributes::Choice(tAttribute attribute) {
  const auto choices = Choices(attribute);
  return choices.empty() ? 0 : choices.front();
}

std::optional<double> tAttributes::Number(tAttribute attribute) {
  const tValue* value = Find(attribute);
  if (!value || value->state != tValue::tState::Known) return {};
  return value->number;
}

std::vector<tPlacement> tAttributes::Placements() {
  std::vector<tPlacement> placements;
  tPlacement placement;
  for (auto rest = Choices(tAttribute::Placements); !rest.empty();
       rest = rest.subspan(PlacementSize(rest[0]))) {
    if (rest[0] != kAsBefore) placement = Unpack(rest);
    placements.push_back(placement);
  }
  return placements;
}

}  // namespace chart
