#include "map/database/at5/section.h"

#include <optional>

#include "core/kernel_lock.h"

namespace {

constexpr int kUsualResolution = 3;
constexpr int kMostOfAList = 0xFFFF;

/** Nothing when the section has no variants, or they lie absurdly far. */
std::optional<std::uint32_t> ReadVariantOffset(tAT5Reader& in, int variant) {
  constexpr std::uint32_t kFarthest = 0x20000000;
  const int count = in.Count(8);
  if (count == 0 || count > 0x7FFF) return std::nullopt;
  std::uint32_t chosen = 0;
  for (int i = 0; i < count; ++i) {
    const std::uint32_t offset = in.UInt32();
    in.UInt32();
    if (offset > kFarthest) return std::nullopt;
    if (i == variant) chosen = offset;
  }
  return chosen;
}

void ReadMapBounds(tAT5Reader& in, tAT5Section& section) {
  section.outer.largest = in.Fixed24_8();
  section.preferred.largest = in.Fixed24_8();
  section.preferred.smallest = in.Fixed24_8();
  section.outer.smallest = in.Fixed24_8();
  section.layers.resize(std::min(in.Count(3), kMostOfAList));
  for (tAT5Layer& layer : section.layers) layer = {in.Int16(), in.Byte()};
}

bool ReadSection(tAT5Reader& in, int variant, bool offsetsAsStored, tAT5Section& section) {
  section.flags = in.Byte();
  section.kind = in.Byte();
  section.isOverlay = in.Byte() != 0;
  section.place = in.Rect();
  section.resolution = in.UInt16();
  if (section.resolution == 0) section.resolution = kUsualResolution;
  in.SkipText();
  const auto variantOffset = ReadVariantOffset(in, variant);
  section.gridPosition = in.Packed();
  in.Packed();
  const std::int32_t corners = in.Packed();
  if (corners > 0 && corners <= kMostOfAList) section.outline.resize(in.Checked(corners, 8));
  for (tMercatorPoint& corner : section.outline) corner = in.Point();
  if (!variantOffset || !in.IsGood()) return false;

  if (!offsetsAsStored) section.gridPosition += in.Position();
  in.Skip(*variantOffset);
  ReadMapBounds(in, section);
  return in.IsGood();
}

}  // namespace

std::vector<tAT5Section> ReadSections(tAT5Reader& in, int variant, bool offsetsAsStored) {
  std::vector<std::int32_t> offsets(std::min(in.Count(2), kMostOfAList));
  for (std::int32_t& offset : offsets) {
    offset = in.Packed();
    in.Packed();
  }
  const std::int64_t directoryEnd = in.Position();
  std::vector<tAT5Section> sections;
  std::int64_t listed = 0;
  for (const std::int32_t offset : offsets) {
    KernelSafePoint();
    in.SeekTo(directoryEnd + offset);
    tAT5Section& section = sections.emplace_back();
    if (!ReadSection(in, variant, offsetsAsStored, section)) return {};
    // Sections that all lead to the same long lists would fill any memory.
    listed += section.outline.size() + section.layers.size();
    if (listed > in.Size()) return {};
  }
  return sections;
}
