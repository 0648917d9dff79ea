#include "make_map/writer/map.h"

#include <filesystem>
#include <numeric>
#include <stdexcept>

#include "make_map/writer/definition_coding.h"
#include "make_map/writer/replace_file.h"
#include "make_map/writer/section_coding.h"

namespace mapmaker {
namespace {

/** The tables in the order in which the header record names them. */
enum tTable {
  kVariants,
  kDefinitions,
  kSymbols,
  kSections,
  kUnused,
  kStreets,
  kCategories,
  kLocalities,
  kPlaces,
  kPostalCodes,
  kStrings,  // from version 3
  kHighways,
  kNotices,  // from version 6
  kTides,    // from version 7
  kTables,
};

struct tTables {
  struct tExtent {
    size_t offset = 0, size = 0;
  };
  tBytes bytes;
  tExtent extents[kTables];

  void Add(tTable table, const tBytes& content) {
    extents[table] = {bytes.Size(), content.Size()};
    bytes.Append(content);
  }
};

tBytes VariantTable() {
  constexpr int kColourScreen = 1, kDepth = 64;
  return tBytes().Packed(1).U16(800).U16(600).U8(kColourScreen).U16(kDepth);
}

tBytes NoticeTable(const std::vector<tNotice>& notices) {
  tBytes out;
  out.Packed(notices.size());
  for (const tNotice& notice : notices) out.U16(notice.priority).Text(notice.text);
  return out;
}

tTables Tables(const tMap& map) {
  tTables tables;
  tNameTables names(map);
  tables.Add(kVariants, VariantTable());
  tables.Add(kDefinitions, DefinitionTable(map));
  tables.Add(kSymbols, SymbolTable(map));
  tables.Add(kSections, SectionTable(map, names, tables.bytes.Size()));
  tables.Add(kLocalities, names.Localities());
  tables.Add(kPlaces, names.Places());
  tables.Add(kPostalCodes, names.PostalCodes());
  tables.Add(kStreets, names.Streets(tables.bytes.Size()));
  tables.Add(kCategories, names.Categories());
  tables.Add(kStrings, names.Strings());
  tables.Add(kHighways, names.Highways());
  if (!map.notices.empty()) tables.Add(kNotices, NoticeTable(map.notices));
  if (!map.tides.IsEmpty()) tables.Add(kTides, TideSection(map.tides));
  return tables;
}

tBytes HeaderRecord(const tMap& map, const tTables& tables, size_t base) {
  tBox box;
  for (const tSection& section : map.sections) box.Add(section.box.Ring());
  tBytes out;
  out.Text(map.name).Text(map.source).Text(map.edition).Box(box);
  const auto name = [&](int table, size_t from = 0) {
    const tTables::tExtent& extent = tables.extents[table];
    out.U32(extent.size > 0 ? from + extent.offset : 0).U32(extent.size);
  };
  for (int table = 0; table < (map.version >= 3 ? kNotices : kStrings); ++table) name(table);
  if (map.version >= 6) {
    out.U32(map.priority).U32(0).U32(0);  // no reserved section,
    name(kNotices, base);                 // and without one the unit does not add the base
  }
  if (map.version >= 7) name(kTides);
  return out;
}

}  // namespace

int tMap::Define(tDefinition definition) {
  definitions.push_back(std::move(definition));
  return static_cast<int>(definitions.size()) - 1;
}

int tMap::AddSymbol(tSymbol symbol) {
  symbols.push_back(std::move(symbol));
  return static_cast<int>(symbols.size()) - 1;
}

tSection OneBlockSection(const tBox& box) {
  return {.box = box, .grid = {{box.x0, box.y0}, {box.Width(), box.Height()}, 1, 1, {tBlock{}}}};
}

std::vector<uint8_t> MapFile(const tMap& map) {
  constexpr int kMagic = 0xAA55, kMapKind = 5;
  const size_t headerSize = map.version >= 6 ? 44 : 26;
  const tTables tables = Tables(map);
  const size_t recordSize = HeaderRecord(map, tables, 0).Size();
  tBytes out;
  out.U16(kMagic).U16(kMapKind).U16(map.version).U16(0);
  out.U32(recordSize + tables.bytes.Size()).U32(0).U32(0).U32(recordSize);
  out.U16(~std::accumulate(out.All().begin(), out.All().end(), 0) & 0xFFFF).FillTo(headerSize);
  return out.Append(HeaderRecord(map, tables, headerSize + recordSize)).Append(tables.bytes).All();
}

void SaveMap(const tMap& map, const std::string& path) {
  // Whoever forgets to name the map names the extract last, which is not to be overwritten.
  const std::filesystem::path ending = std::filesystem::path(path).extension();
  if (ending != ".at5" && ending != ".AT5") {
    throw std::runtime_error("the name of a map ends in .at5: " + path);
  }
  ReplaceFile(path, MapFile(map));
}

}  // namespace mapmaker
