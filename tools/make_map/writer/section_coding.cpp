#include "make_map/writer/section_coding.h"

#include <set>

#include "make_map/writer/record_coding.h"

namespace mapmaker {
namespace {

/** Bytes that know where their records lie, wherever they are put. */
struct tPiece {
  tBytes bytes;
  std::vector<tListed> records;

  void Append(const tPiece& more) {
    for (tListed record : more.records) {
      record.offset += bytes.Size();
      records.push_back(record);
    }
    bytes.Append(more.bytes);
  }
};

class tGridWriter {
 public:
  tGridWriter(const tMap& map, tNameTables& names) : map(map), names(names) {}

  tPiece Grid(const tGrid& grid) {
    tPiece table, blocks;
    table.bytes.Point(grid.origin).Point(grid.blockSize).U16(grid.columns).U16(grid.rows);
    table.bytes.Packed(grid.blocks.size());
    for (const tBlock& block : grid.blocks) {
      if (block.records.empty() && block.inner.blocks.empty()) {
        table.bytes.Packed(0).Packed(0);
        continue;
      }
      tBytes headers;
      const tPiece data = Block(block, headers);
      table.bytes.Packed(blocks.bytes.Size()).Packed(headers.Size());
      blocks.bytes.Append(headers);
      blocks.Append(data);
    }
    table.Append(blocks);
    return table;
  }

  /** The layers that were met. Their sub-levels are the most that any definition has there, since
   *  the unit keeps the count of the first section that names a layer. */
  tBytes Layers() const {
    tBytes out;
    out.Packed(layers.size());
    for (int layer : layers) {
      int subLevels = 0;
      for (const tDefinition& definition : map.definitions) {
        if (definition.layer == layer) subLevels = std::max(subLevels, definition.subLevels);
      }
      out.U16(layer).U8(subLevels);
    }
    return out;
  }

 private:
  tPiece Block(const tBlock& block, tBytes& headers) {
    const bool hasInner = !block.inner.blocks.empty();
    headers.Packed(block.records.size() + hasInner);
    tPiece data;
    if (hasInner) {
      data = Grid(block.inner);
      headers.Packed(map.definitions.size()).Packed(0).Packed(data.bytes.Size());
    }
    std::multimap<int, int> byLayer;
    for (const auto& [index, records] : block.records) {
      byLayer.emplace(map.definitions.at(index).layer, index);
    }
    for (const auto& [layer, index] : byLayer) {
      layers.insert(layer);
      const size_t start = data.bytes.Size();
      for (const tRecord& record : block.records.at(index)) {
        data.records.push_back({data.bytes.Size(), index, &record});
        WriteRecord(data.bytes, record, map.definitions[index], map, names);
      }
      headers.Packed(index).Packed(start).Packed(data.bytes.Size() - start);
    }
    return data;
  }

  const tMap& map;
  tNameTables& names;
  std::set<int> layers;
};

struct tEntry {
  tBytes head;  // up to the offset of the grid
  tBytes outline;
  tBytes variant;
  tPiece grid;

  /** The grid's offset and length take four bytes each, so that they can be left for later. */
  size_t Size() const { return head.Size() + 8 + outline.Size() + variant.Size(); }
};

tEntry Entry(const tSection& section, const tMap& map, tNameTables& names) {
  tEntry entry;
  tGridWriter writer(map, names);
  entry.grid = writer.Grid(section.grid);
  if (!section.isListed) entry.grid.records.clear();
  entry.variant.Fixed24_8(section.drawn.largest).Fixed24_8(section.preferred.largest);
  entry.variant.Fixed24_8(section.preferred.smallest).Fixed24_8(section.drawn.smallest);
  entry.variant.Append(writer.Layers());
  entry.head.U8(section.flags).U8(static_cast<int>(section.kind)).U8(section.isOverlay);
  entry.head.Box(section.box).U16(section.metresPerUnit).Text("");
  entry.head.Packed(1).U32(0).U32(entry.variant.Size());
  entry.outline.Packed(section.outline.size());
  for (tPoint point : section.outline) entry.outline.Point(point);
  return entry;
}

}  // namespace

tBytes SectionTable(const tMap& map, tNameTables& names, size_t at) {
  std::vector<tEntry> entries;
  tPiece out;
  out.bytes.Packed(map.sections.size());
  size_t entriesSize = 0;
  for (const tSection& section : map.sections) {
    const tEntry& entry = entries.emplace_back(Entry(section, map, names));
    out.bytes.Packed(entriesSize).Packed(entry.Size());
    entriesSize += entry.Size();
  }
  size_t gridAt = out.bytes.Size() + entriesSize;
  for (const tEntry& entry : entries) {
    const size_t outlineEnds = out.bytes.Size() + entry.Size() - entry.variant.Size();
    const size_t gridSize = entry.grid.bytes.Size();
    out.bytes.Append(entry.head).Packed(gridAt - outlineEnds, 4).Packed(gridSize, 4);
    out.bytes.Append(entry.outline).Append(entry.variant);
    gridAt += gridSize;
  }
  for (const tEntry& entry : entries) out.Append(entry.grid);
  for (tListed& record : out.records) record.offset += at;
  names.SetListed(std::move(out.records));
  return std::move(out.bytes);
}

}  // namespace mapmaker
