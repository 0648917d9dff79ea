#pragma once

#include <map>

#include "map/search/names/name_tables.h"

/** A street in the index of one map, and the pieces that it is drawn in. */
class tStreet {
 public:
  tStreet(tOpenMap& map, int entry);

  /** Whether a side of the piece lies there. A piece that does not know, and an empty text of the
   *  locality, fit everywhere. */
  bool LiesIn(const tAT5NameReference& piece, const tLocality& locality);
  /** Nothing when it is damaged, or has no line. */
  std::optional<tAT5RoadFeature> Read(const tAT5NameReference& piece) const;
  /** A piece's own name goes before the street's. */
  tMapSearchKey KeyOf(const tAT5RoadFeature& road) const;
  tAT5Place PlaceOf(const tAT5RoadFeature& road, bool onTheLeft = false) const;

  tMapSearchKey key;
  std::vector<tAT5NameReference> pieces;

 private:
  tOpenMap* map;
  /** By their offsets; a street has hundreds of pieces and few localities. */
  std::map<std::int32_t, tLocality> localities;
};

/** In all maps. With `withLonger` also those whose names go on behind a blank. */
std::vector<tStreet> StreetsNamed(tLoadedMaps& maps, const tString& name, bool withLonger = false);

/** The city is this one. In Europe the third line of an address may be the town that it belongs to. */
bool IsCity(const tLocality& locality, const tString& city);
