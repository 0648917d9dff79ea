#pragma once

#include <vector>

#include "core/unit_settings.h"
#include "map/database/at5/styles.h"
#include "map/database/at5/vertex_block.h"

class tAT5Library;

/** A shield or a name along a road, drawn as the points of another definition are. */
struct tAT5RoadLink {
  int feature = 0;
  std::int32_t symbol = tAT5Record::kNoSymbol;
  /** Without either, the road's own label. */
  tString name = {};
  std::vector<std::int32_t> nameIds = {};
};

/** A road, or another line that has a name or a height. Templates are read with ReadObject, features
 *  with ReadFeature. */
struct tAT5RoadFeature : tAT5Record {
  enum tField : std::uint32_t {
    kName = 0x1,
    kStreet = 0x2,
    kStreets = 0x4,
    kHeight = 0x8,
    kStyles = 0x10,
    kVertices = 0x20,
    kPlace = 0x40,
    kSidePlaces = 0x80,
    kNameId = 0x100,
    kNameIds = 0x200,
    kScale = 0x400,
    kLinks = 0x800,
    kTrailer = 0x1000,
    kDropsIds = 0x2000,
  };

  tString name;
  /** String ids (road_names.h). */
  std::vector<std::int32_t> nameIds;
  /** Numbers in the street index, from 1. */
  std::int32_t street = 0;
  std::vector<std::int32_t> streets;
  /** Of a contour, in metres. */
  float height = kAT5NoValue;
  tAT5Styles<tAT5LineStyleAttributes> styles;
  tAT5VertexBlock vertices;
  /** For tAT5Library::ReadRoadPlace: one for both sides, or one for each. */
  std::int32_t place = 0, leftPlace = 0, rightPlace = 0;
  std::vector<tAT5RoadLink> links;
  /** For who only draws the line. */
  bool skipsName = false;

  bool HasHeightValue() const { return height != kAT5NoValue; }

  /** Takes the library, because the linked definitions tell which fields the links have. */
  void ReadFeature(tAT5Reader& in, const tAT5Library& library);
  void Read(tAT5Reader& in, std::uint32_t flags);

 private:
  void ReadHead(tAT5Reader& in, std::uint32_t flags);
  void ReadExtras(tAT5Reader& in, std::uint32_t flags);
  void ReadSmallSteps(tAT5Reader& in);
  void ReadLinkFields(tAT5Reader& in, const tAT5Library& library);
};

/** Its name, or its height as a bare number. The caller holds the read lock. */
tString BuildRoadLabel(const tAT5RoadFeature& road, int map, tAltitudeUnit unit);
