#include "map/chart_engine/features/layer.h"

#include "map/chart_engine/util/depth.h"

namespace chart {
namespace {

tUnit UnitOf(const tRecord& record, tGroup group) {
  if (group != tGroup::Depths && group != tGroup::Elevations && group != tGroup::Soundings &&
      group != tGroup::Swept)
    return tUnit::None;
  return record.UnitCode() == 1   ? tUnit::Feet
         : record.UnitCode() == 2 ? tUnit::Fathoms
                                  : tUnit::Metres;
}

std::optional<int32_t> ReadTenths(tCursor& in) {
  constexpr int32_t kNone = 0x7FFFFFFE;
  const int32_t tenths = in.I32();
  return tenths < kNone ? std::optional(tenths) : std::nullopt;
}

tLayer ReadLayer(tCursor& in, const tRecord& record) {
  constexpr uint32_t kClassSize = 9;
  constexpr size_t kClasses = 256;
  tLayer layer;
  layer.category = in.U8();
  layer.number = in.U16();
  layer.features = in.U32();
  layer.unit = UnitOf(record, layer.Group());
  layer.leastTenths = ReadTenths(in.Skip(4));
  layer.greatestTenths = ReadTenths(in);
  if (in.Position() > record.end) in.Fail();
  while (in && record.end - in.Position() >= kClassSize && layer.stored.size() < kClasses) {
    const auto objectClass = static_cast<tClass>(in.U8());
    const uint64_t first = in.U32();
    layer.stored.push_back({objectClass, first << 32 | in.U32()});
  }
  return layer;
}

}  // namespace

uint64_t tLayer::StoredBy(tClass objectClass) const {
  const auto found = std::ranges::find(stored, objectClass, &tStored::objectClass);
  return found == stored.end() ? 0 : found->attributes;
}

void FollowIndexBox(tCursor& in, const tRecord& record, bool inMetres, const tBox& visible) {
  const tBox box = inMetres ? tBox{in.Point(), in.Point()} : tBox{in.ShortPoint(), in.ShortPoint()};
  const uint32_t behind = in.U32();
  if (behind < record.end) in.Fail();
  in.Seek(visible.Meets(box) ? record.end : behind);
}

std::vector<tLayer> ReadLayers(tChartBytes& bytes, const tLens& lens, tPace& pace) {
  const tBox visible = lens.VisibleMetres(kWidestReach);
  std::vector<tLayer> layers;
  tCursor in(bytes, lens.View().Map().content);
  for (tRecord record; (record = ReadRecord(in, bytes.Size())).Type() != tRecord::kLink &&
                       pace.GoOn(record.Length());) {
    if (record.Type() == tRecord::kIndexBox) {
      FollowIndexBox(in, record, true, visible);
      continue;
    }
    if (record.Type() == tRecord::kLayer) {
      tLayer layer = ReadLayer(in, record);
      if (in) layers.push_back(std::move(layer));
    }
    in.Seek(record.end);
  }
  if (!in) pace.NoteLoss();
  return layers;
}

std::vector<int32_t> LastDepthBands(std::span<const tLayer> layers) {
  constexpr size_t kBands = 4;
  std::vector<int32_t> bands;
  for (const tLayer& layer : layers) {
    if (layer.Group() != tGroup::Depths || layer.Shape() != tShape::Area ||
        (layer.leastTenths == 0 && layer.greatestTenths == 0))
      continue;
    const auto tenths = static_cast<int32_t>(static_cast<int64_t>(
        ConvertDepth(layer.leastTenths.value_or(0), layer.unit, tUnit::Metres)));
    if (bands.empty() || bands.front() != tenths) bands.insert(bands.begin(), tenths);
    if (bands.size() > kBands) bands.pop_back();
  }
  return bands;
}

}  // namespace chart
