#include "map/database/poi_list.h"

#include <new>

bool tPoiBlock::Add(const tPoiRecord& record) {
  const std::string name = record.name.ToMarkupText();
  const std::string both = name + record.roadName.ToMarkupText();
  const std::size_t start = starts[2 * count];
  if (count == kMostPoints || both.size() > kTextBytes - start) return false;
  both.copy(texts.data() + start, both.size());
  starts[2 * count + 1] = static_cast<std::uint16_t>(start + name.size());
  starts[2 * count + 2] = static_cast<std::uint16_t>(start + both.size());
  points[count++] = record;
  return true;
}

tString tPoiBlock::Text(std::size_t index) const {
  return tString::FromMarkupText({texts.data() + starts[index], texts.data() + starts[index + 1]});
}

tPoiRecord tPoiBlock::Record(std::size_t index) const {
  return {points[index], Text(2 * index), Text(2 * index + 1)};
}

bool tPoiList::Add(const tPoiRecord& record, const std::shared_ptr<const tPoiSource>& source) {
  if (!blocks.empty() && blocks.back()->source == source && blocks.back()->Add(record)) return true;
  if (blocks.size() >= kMostBytes / sizeof(tPoiBlock)) return false;
  try {
    blocks.push_back(std::make_unique<tPoiBlock>(source));
  } catch (const std::bad_alloc&) {
    return false;
  }
  return blocks.back()->Add(record);
}
