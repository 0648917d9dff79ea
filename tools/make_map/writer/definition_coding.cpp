#include "make_map/writer/definition_coding.h"

namespace mapmaker {
namespace {

constexpr int kFirstVersionWithShowFlags = 6;

/** A style is read once, so what its copies would carry (the mask) may as well be what it has. */
tBytes& BeginStyle(tBytes& out, uint32_t flags) { return out.U32(flags).U32(flags); }

void WriteStyle(tBytes& out, const tLineStyle& style) {
  enum { kPlain = 0x9F, kPatterned = 0x160 };
  constexpr int kClearGaps = 255;
  const bool patterned = style.patternLength > 0;
  BeginStyle(out, kPlain | (patterned ? kPatterned : 0));
  out.U8(static_cast<int>(style.unit)).U16(style.width).U16(style.leastPixels);
  out.U16(style.insetPixels).U8(style.colour);
  if (patterned) out.U32(style.pattern).U8(style.patternLength);
  out.U8(static_cast<int>(style.type));
  if (patterned) out.U8(kClearGaps);
}

void WriteStyle(tBytes& out, const tAreaStyle& style) {
  enum { kFill = 0x1, kOutline = 0x2, kPattern = 0x4 };
  const bool patterned = style.patternSymbol != kNoSymbol;
  BeginStyle(out, kFill | (style.outline ? kOutline : 0) | (patterned ? kPattern : 0));
  out.U8(style.fill);
  if (style.outline) WriteStyle(out, *style.outline);
  if (patterned) out.Packed(style.patternSymbol);
}

void WriteStyle(tBytes& out, const tPointStyle& style) {
  enum { kPlain = 0x1BB, kBoxed = 0x6000 };
  BeginStyle(out, kPlain | (style.boxColour ? kBoxed : 0));
  out.U8(style.leastPriority).U16(style.textSize).U8(style.labelFlags);
  out.U8(style.textColour).U8(style.haloColour);
  out.U16(style.labelOffset.x).U16(style.labelOffset.y).U16(style.symbol);
  if (style.boxColour) out.U8(*style.boxColour).U8(style.textColour);
}

void WriteBands(tBytes& out, const auto& bands, double largest) {
  constexpr uint32_t kScalesSubLevelAndStyle = 0xF;
  out.Packed(bands.size());
  for (size_t i = 0; i < bands.size(); ++i) {
    if (i > 0 && bands[i].subLevel <= bands[i - 1].subLevel) largest = bands[i - 1].smallest;
    BeginStyle(out, kScalesSubLevelAndStyle);
    out.Fixed24_8(largest).Fixed24_8(bands[i].smallest).U8(bands[i].subLevel);
    WriteStyle(out, bands[i].style);
  }
}

void WriteVertexTemplate(tBytes& out, const tDefinition& definition) {
  constexpr uint32_t kScaleAndMode = 0x50;
  constexpr int kInWorldCoordinates = 0;
  out.U32(definition.vertexFields).U32(kScaleAndMode);
  out.U16(definition.metresPerUnit).U8(kInWorldCoordinates);
}

/** The mask of the records, then flags and fields of what they all share. */
void WriteTemplate(tBytes& out, const tDefinition& definition) {
  enum {
    kPointStyles = 0x4,
    kPointNameFlags = 0x8000,
    kRoadStyles = 0x10,
    kRoadScale = 0x400,
    kAreaStyles = 0x2
  };
  const uint32_t fields = definition.fields;
  switch (definition.type) {
    case tType::Point:
      out.U32(fields).U32(+kPointStyles |
                          (fields & kPointVertices ? kPointVertices : kPointVertex) |
                          (definition.hasTranslatedNames ? +kPointNameFlags : 0));
      WriteBands(out, definition.pointBands, definition.largest);
      WriteVertexTemplate(out, definition);
      if (definition.hasTranslatedNames) out.U32(1);
      break;
    case tType::Road:
      out.U32(fields).U32(kRoadStyles | (fields & kRoadVertices ? +kRoadVertices : +kRoadScale) |
                          (fields & kRoadSymbols));
      WriteBands(out, definition.roadBands, definition.largest);
      if (fields & kRoadVertices) {
        WriteVertexTemplate(out, definition);
      } else {
        out.U16(definition.metresPerUnit);
      }
      if (fields & kRoadSymbols) out.PackedList(definition.roadSymbols);
      break;
    case tType::Area:
      out.U32(fields).U32(+kAreaStyles | kAreaRings);
      WriteBands(out, definition.areaBands, definition.largest);
      WriteVertexTemplate(out, definition);
      break;
    case tType::Tile:
      out.U32(fields).U32(0);
      break;
    case tType::Grid:
      break;
  }
}

tBytes DefinitionRecord(const tDefinition& definition, int version) {
  tBytes out;
  out.U16(static_cast<int>(definition.type)).Text(definition.group).Text(definition.layerName);
  out.Fixed24_8(definition.largest).Fixed24_8(definition.smallest);
  out.U16(definition.layer).U16(definition.layer).U16(0);
  out.U8(definition.subLevels).U8(definition.searchFlags);
  if (version >= kFirstVersionWithShowFlags) out.U8(definition.showFlags);
  WriteTemplate(out, definition);
  return out;
}

uint64_t Hash(const tBytes& bytes, uint64_t hash = 0xCBF29CE484222325) {
  for (uint8_t byte : bytes.All()) hash = (hash ^ byte) * 0x100000001B3;
  return hash;
}

/** The unit takes entries of one name for the same, in whichever map: so the name is the hash. */
tBytes EntryTable(const std::vector<tBytes>& records, uint64_t context) {
  tBytes table, all;
  table.U8(0).U32(records.size());
  for (const tBytes& record : records) {
    // Letters of many weights, because the unit tells names apart by a checksum and their sum.
    std::string name;
    for (uint64_t hash = Hash(record, context); hash != 0; hash /= 90) name += '!' + hash % 90;
    table.Text(name).U32(1).U32(all.Size()).U32(record.Size());
    all.Append(record);
  }
  return table.Append(all);
}

}  // namespace

tBytes SymbolTable(const tMap& map) {
  constexpr int kWithClearPixels = 0x80;
  std::vector<tBytes> records;
  for (const tSymbol& symbol : map.symbols) {
    tBytes& out = records.emplace_back();
    out.U8(kWithClearPixels).U16(symbol.width).U16(symbol.height);
    out.U16(symbol.hotSpot.x).U16(symbol.hotSpot.y).U8(0).Append(symbol.pixels);
  }
  return EntryTable(records, Hash({}));
}

tBytes DefinitionTable(const tMap& map) {
  std::vector<tBytes> records;
  for (const tDefinition& definition : map.definitions) {
    records.push_back(DefinitionRecord(definition, map.version));
  }
  records.push_back(DefinitionRecord({.type = tType::Grid}, map.version));
  // The same bytes mean something else beside other symbols.
  return EntryTable(records, Hash(SymbolTable(map)));
}

}  // namespace mapmaker
