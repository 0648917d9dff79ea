#pragma once

#include <functional>
#include <string_view>

#include "core/geo/mercator.h"
#include "map/database/poi_list.h"

class tFileReader;

/** The points of interest that the user has put on the card in drive A. Under the read lock. */
struct tPoiOverlays {
  /** Of all ".csv" and ".ov2" files. */
  tPoiList points;

  void LoadOverlays();
};

/** One point a line. Without a line of headings: longitude, latitude, name, comment, elevation, symbol,
 *  road name. Ends early when `keep` says false. */
void ReadPoiCsv(tFileReader& in, const std::function<bool(const tPoiRecord&)>& keep);
/** The points of a ".ov2" file, which lie in boxes within boxes. */
void ReadPoiBoxes(tFileReader& in, const std::function<bool(const tPoiRecord&)>& keep);
