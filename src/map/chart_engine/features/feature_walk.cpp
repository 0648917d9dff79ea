#include "map/chart_engine/features/feature_walk.h"

#include <array>

namespace chart {
namespace {

double DepthOf(uint16_t word) {
  constexpr double kTenthsInStep[] = {1, 10, 100, 1000};
  constexpr int kDrying = 0x2000, kValues = 0x1000;
  const int steps = word % kValues - (word & kDrying ? kValues : 0);
  return steps * kTenthsInStep[word >> 14] / 10;
}

}  // namespace

enum class tFeatureWalk::tPart : uint8_t {
  None,
  Box,
  BasedBox,
  Class,
  Levels,
  Attributes,
  Edges,
  Extra,
  Place,
  Offset,
  Depth
};

struct tFeatureWalk::tLayout {
  int type;
  std::array<tPart, 5> once;
  std::array<tPart, 4> each = {};
};

const tFeatureWalk::tLayout* tFeatureWalk::LayoutOf(int recordType) {
  using enum tPart;
  static constexpr tLayout kLayouts[] = {
      {24, {Box, Class, Levels, Attributes, Edges}},
      {25, {Box, Class}, {Levels, Attributes, Edges, Extra}},
      {26, {Box, Class, Levels}, {Attributes, Edges, Extra}},
      {32, {Box, Class, Levels, Attributes, Edges}},
      {33, {Box, Class}, {Levels, Attributes, Edges}},
      {34, {Box, Class, Levels}, {Attributes, Edges}},
      {40, {Class, Levels, Attributes, Place}},
      {41, {BasedBox, Levels}, {Class, Attributes, Offset}},
      {42, {BasedBox, Class, Levels}, {Attributes, Offset}},
      {44, {Class, Levels, Attributes, Depth, Place}},
      {45, {BasedBox, Class, Levels, Attributes}, {Depth, Offset}},
      {54, {Class, Attributes}},
  };
  const auto layout = std::ranges::find(kLayouts, recordType, &tLayout::type);
  return layout == std::end(kLayouts) ? nullptr : layout;
}

tFeatureWalk::tFeatureWalk(tChartBytes& bytes, const tLayer& layer, const tLens& lens, int reach,
                           tPace& pace)
    : in(bytes, layer.features),
      fileSize(bytes.Size()),
      pace(pace),
      metres(lens.VisibleMetres(reach)),
      units(lens.VisibleUnits(reach)),
      level(lens.View().IsMagnified() ? std::nullopt : std::optional(lens.View().Level())) {
  record.end = layer.features;
}

const tFeature* tFeatureWalk::Next() {
  while (in) {
    if (!entry.empty() && in.Position() < record.end) {
      if (Read(entry)) return &feature;
      continue;
    }
    entry = {};
    record = ReadRecord(in.Seek(record.end), fileSize);
    if (record.Type() == tRecord::kLink || !pace.GoOn(record.Length() + 1)) break;
    if (!record.IsMarked()) continue;
    if (record.Type() == tRecord::kIndexBox) {
      const bool inMetres = record.UnitCode() % 4 != 0;
      FollowIndexBox(in, record, inMetres, inMetres ? metres : units);
      record.end = in.Position();
      continue;
    }
    const tLayout* layout = LayoutOf(record.Type());
    feature = {};
    feature.moreHere = record.MoreHere();
    if (!layout || !Read(layout->once)) continue;
    if (layout->each.front() == tPart::None) return &feature;
    entry = layout->each;
  }
  if (!in) pace.NoteLoss();
  in.Fail();
  return nullptr;
}

bool tFeatureWalk::Read(std::span<const tPart> parts) {
  bool seen = true;
  for (const tPart part : parts) {
    seen &= Read(part);
    // The rest of an entry must be passed over; that of a record is left by its length.
    if (!seen && entry.empty()) return false;
  }
  if (in.Position() > record.end) in.Fail();
  return seen && in;
}

uint32_t tFeatureWalk::ReadList(uint32_t& position, uint32_t itemSize) {
  const uint32_t count = in.Unsigned(record.CountWidth());
  position = in.Position();
  in.Skip(uint64_t{count} * itemSize);
  return count;
}

bool tFeatureWalk::Read(tPart part) {
  const auto fromBase = [&](tPoint offset) {
    return tPoint{FoldX(base.x + offset.x), base.y + offset.y};
  };
  switch (part) {
    case tPart::None:
      break;
    case tPart::Box:
      feature.box = {in.ShortPoint(), in.ShortPoint()};
      return units.Meets(feature.box);
    case tPart::BasedBox:
      base = in.Point();
      return IsOnEarth(base) && metres.Meets({base, fromBase(in.ShortPoint())});
    case tPart::Class:
      feature.objectClass = static_cast<tClass>(in.U8());
      break;
    case tPart::Levels:
      feature.lowestLevel = in.U8();
      feature.highestLevel = in.U8();
      return !level || (feature.lowestLevel <= *level && *level <= feature.highestLevel);
    case tPart::Attributes:
      feature.attributeBytes = ReadList(feature.attributes, 1);
      break;
    case tPart::Edges:
      feature.edgeCount = ReadList(feature.edges, 4);
      break;
    case tPart::Extra: {
      uint32_t unused;
      ReadList(unused, 4);
      break;
    }
    case tPart::Place:
      feature.place = in.Point();
      return metres.Contains(feature.place);
    case tPart::Offset:
      feature.place = fromBase(in.ShortPoint());
      return metres.Contains(feature.place);
    case tPart::Depth:
      feature.depth = DepthOf(in.U16());
      break;
  }
  return true;
}

}  // namespace chart
