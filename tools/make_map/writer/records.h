#pragma once

#include <string>
#include <variant>
#include <vector>

#include "make_map/writer/definition.h"
#include "make_map/writer/shared.h"

/** The things on a map. Of each record only the fields that its definition names are written.
 *  Positions are in the definition's units. Texts stand here as they are: the writer makes the
 *  tables of strings, places and streets from them. */
namespace mapmaker {

struct tPlace {
  std::string city{}, county{}, state{}, country{};
  std::string postalCode{};

  auto operator<=>(const tPlace&) const = default;
};

struct tExitService {
  std::string name{};
  char side = 'N';  // of the highway
  std::string kind{};
  std::vector<std::string> amenities{};
  int symbol = 0;
};

struct tExit {
  std::string highway{};
  std::string number{};
  std::string leadsTo{};
  int mile = 0;
  int order = 0;  // along the highway
  std::vector<tExitService> services{};
};

/** Address and telephone in the short form of kPointNumbers. */
struct tNumbers {
  std::string line{};
  int64_t phone = 0;  // ten digits
  std::string beforeNumber{};
  int houseNumber = -1;
  std::string afterNumber{};
};

struct tPointRecord {
  std::string name{};
  tPath at{};  // one point, unless the definition has kPointVertices
  int priority = 0;
  int angleDegrees = 0;  // anticlockwise
  double heightMetres = 0;
  int symbol = 0;
  int station = 0;  // index of a tide or current station
  tShared<tPlace> place{};
  std::string secondName{}, addressLine{}, phoneLine{};
  tShared<tNumbers> numbers{};
  tShared<tExit> exit{};
};

/** The numbers on one side of a stretch of road, from its start to its end; 0 without houses. */
struct tHouseSide {
  int first = 0;
  int last = 0;
  bool oddAndEven = false;

  bool operator==(const tHouseSide&) const = default;
};

struct tHouseRun {
  int steps = 1;  // at most 255
  tHouseSide left{}, right{};
};

struct tRoadRecord {
  std::string name{};
  tPath path{};  // a point that comes twice lifts the pen for the next step
  double heightMetres = 0;
  tShared<tPlace> place{};            // on its left
  tShared<tPlace> placeOnTheRight{};  // with kRoadPlaces
  std::vector<tHouseRun> houses{};    // none, or runs that cover all steps
};

struct tAreaRecord {
  std::string name{};
  tPaths rings{};  // or plain lines; a point that comes twice lifts the pen
  double heightMetres = 0;
  tShared<tPlace> place{};
};

enum class tTileCoding { Jpeg2000 = 0, BitFields = 15, Huffman = 0xF0 };

/** Made by tile_coding.h. */
struct tTileRecord {
  tTileCoding coding = tTileCoding::Jpeg2000;
  int width = 0, height = 0;
  int lowestMetres = 0, highestMetres = 0;
  std::vector<uint8_t> weights{}, data{}, mask{};
};

using tRecord = std::variant<tPointRecord, tRoadRecord, tAreaRecord, tTileRecord>;

}  // namespace mapmaker
