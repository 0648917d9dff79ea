#pragma once

#include <vector>

#include "map/database/at5/styles.h"
#include "map/database/at5/vertex_block.h"

/** "String ids" lead into the map's table of names (road_names.h), "places" into its table of places
 *  (tAT5Library::ReadRoadPlace). */

struct tAT5ExitService {
  std::vector<std::int32_t> nameIds;
  std::int8_t direction = 0;
  std::int32_t kindId = 0;
  std::vector<std::int32_t> amenityIds;
  std::int32_t symbol = tAT5Record::kNoSymbol;
};

struct tAT5Exit {
  tString name;
  tString leadsTo;
  std::int32_t mile = 0;
  /** Along its highway. */
  std::int32_t order = 0;
  std::vector<tAT5ExitService> services;
};

struct tAT5Contact {
  std::int32_t lineId = 0;
  /** Ten digits, 0 for none. With house number -2 a string id. */
  std::int64_t phone = 0;
  std::int32_t beforeNumberId = 0;
  /** Below 0 for none. */
  std::int32_t houseNumber = 0;
  std::int32_t afterNumberId = 0;
};

/** A town, a buoy, a shop, an exit, a station; or several points that share a name. */
struct tAT5PointFeature : tAT5Record {
  enum tField : std::uint32_t {
    kName = 0x1,
    kSymbol = 0x2,
    kStyles = 0x4,
    kVertices = 0x8,
    kOneVertex = 0x10,
    kPlace = 0x20,
    kStreet = 0x40,
    kContact = 0x80,
    kExit = 0x100,
    kNameId = 0x200,
    kNameIds = 0x400,
    kOtherNameIds = 0x1000,
    kTideStation = 0x2000,
    kCurrentStation = 0x4000,
    kNameFlags = 0x8000,
    kAddressText = 0x10000,
    kPhoneText = 0x20000,
  };

  tString name;
  std::vector<std::int32_t> nameIds, otherNameIds;
  bool isNameTranslated = false;
  /** In place of the style's. */
  std::int32_t symbol = kNoSymbol;
  tAT5Styles<tAT5PointStyleAttributes> styles;
  tAT5VertexBlock vertices;
  std::int32_t place = 0;
  /** Of an exit's highway: its number in the street index, from 1. */
  std::int32_t street = 0;
  tAT5Contact contact;
  tAT5Exit exit;
  std::int32_t tideStation = 0, currentStation = 0;
  tString addressText, phoneText;

  /** Its label has an angle of its own, which turns with the view. */
  bool TurnsWithView() const { return Has(kStyles) || vertices.Has(tAT5VertexBlock::kAngle); }

  void Read(tAT5Reader& in, std::uint32_t flags);

 private:
  void ReadExit(tAT5Reader& in);
};

/** `map` is the index of the map that the point was read from, whose read lock the caller holds. */
tString BuildPointName(const tAT5PointFeature& point, int map, bool translated = true);
tString BuildPointAltName(const tAT5PointFeature& point, int map);
/** "Exit 12", or "Mile 31" for one without a name. */
tString ComposeExitLabel(const tAT5Exit& exit);
/** "I-95 Exit 12B": so an exit is remembered that the user went to, whatever his language. */
tString ExitPlaceName(const tString& highway, const tString& label);
/** What the map writes beside it: the exit's label, or the name. */
tString BuildPointLabel(const tAT5PointFeature& point, int map, bool translated = true);
