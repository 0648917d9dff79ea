#pragma once

#include "map/database/at5/library.h"
#include "map/database/info_record.h"

/** A point as it was read from a map. */
struct tPointOfMap {
  const tAT5Library& library;
  int feature;
  const tAT5PointFeature& point;
  std::int32_t filePosition;
  /** Of one that has several. */
  int vertex = 0;
};

/** All that is known of it: a tAT5PointInfo, a tAT5ExitInfo, or a station with its present state.
 *  Without a style, it is marked as it looks from closest by. `in` is any reader of the map's file.
 *  Null when memory is short. Under the read lock. */
tRef<tAT5InfoRecord> DescribePoint(const tPointOfMap& found, tAT5Reader& in,
                                   const tAT5PointStyleAttributes* style = nullptr);

/** "Harbour Road 12" and "401-555-0123". */
void FormatAddressAndPhone(tPointDetails& details, int map, const tAT5Contact& contact);

/** The name begins with the text, or with `isWhole` is the text; case aside. Under the read lock. */
bool MatchName(const tString& name, const tString& text, bool isWhole);
