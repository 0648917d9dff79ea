#pragma once

#include <map>
#include <string>
#include <vector>

#include "make_map/writer/records.h"
#include "make_map/writer/tide_tables.h"

/**
 * A whole map before it becomes a file (docs/map_files.md). The smallest one:
 *
 *   tMap map{.name = "Pond"};
 *   const int water = map.Define({.type = tType::Area, .layer = 200, .fields = kAreaRings,
 *                                 .areaBands = {{{.fill = kMapWater}}}});
 *   tSection& section = map.sections.emplace_back(OneBlockSection({0, 0, 900, 900}));
 *   section.grid.blocks[0].records[water].push_back(tAreaRecord{.rings = {ring}});
 *   SaveMap(map, "pond.at5");
 *
 * shapes/tiling.h cuts what is larger into blocks; town/town.h makes a whole map of streets.
 */
namespace mapmaker {

struct tBlock;

struct tGrid {
  tPoint origin{};  // south-west corner; all in map metres
  tPoint blockSize{};
  int columns = 0;
  int rows = 0;
  std::vector<tBlock> blocks{};  // row by row from the south
};

struct tBlock {
  std::map<int, std::vector<tRecord>> records{};  // by definition
  tGrid inner{};                                  // finer blocks inside this one, if any
};

enum tSectionFlag : int { kSectionInUse = 0x01, kSectionVersioned = 0x08 };
enum class tSectionKind { Base = 1, Lines = 2, Other = 3 };

/** A band holds its largest scale and not its smallest. */
struct tScales {
  double largest = 0;
  double smallest = 0;
};

struct tSection {
  int flags = kSectionInUse;
  tSectionKind kind = tSectionKind::Other;
  bool isOverlay = true;  // else it brings its own land, and hides the world where it is drawn
  tBox box{};
  int metresPerUnit = 1;
  tScales drawn{kWidestScale, 0};
  tScales preferred{kWidestScale, 0};
  tPath outline{};
  /** Whether its named roads, exits and offered points get into the tables of the searches. Of a
   *  thing that lies in several levels of detail only one should. */
  bool isListed = true;
  tGrid grid{};
};

struct tNotice {
  int priority = 0;
  std::string text{};
};

struct tMap {
  std::string name{};
  std::string source{};  // whose data it is
  std::string edition = "1~1~1~2020";
  int version = 10;  // of the format, 2 to 10
  int priority = 1000;
  std::vector<tSymbol> symbols{};
  std::vector<tDefinition> definitions{};
  std::vector<tSection> sections{};
  std::vector<tNotice> notices{};
  tTideTables tides{};

  /** Both give the index by which others refer to it. */
  int Define(tDefinition definition);
  int AddSymbol(tSymbol symbol);
};

tSection OneBlockSection(const tBox& box);

/** Both throw std::exception when the format cannot hold the map. */
std::vector<uint8_t> MapFile(const tMap& map);
/** Under a name that ends in ".at5" or ".AT5"; the unit reads no other. */
void SaveMap(const tMap& map, const std::string& path);

}  // namespace mapmaker
