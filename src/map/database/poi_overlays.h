#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/geo/mercator.h"
#include "map/database/poi_list.h"

class tFileReader;

/** A box of a ".ov2" file, with either points or two smaller boxes. */
struct tOverlayNode {
  tMercatorRect place;
  /** In the file; -1 without points. */
  std::int32_t firstRecordOffset = -1;
  std::vector<tOverlayNode> children;
};

struct tOverlayFile {
  std::shared_ptr<const tPoiSource> source;
  tOverlayNode root;
};

/** The points of interest that the user has put on the card in drive A. Under the read lock. */
struct tPoiOverlays {
  /** Of all ".csv" files. */
  tPoiList points;
  std::vector<tOverlayFile> boxFiles;

  void LoadOverlays();
};

/** One point a line. Without a line of headings: longitude, latitude, name, comment, elevation, symbol,
 *  road name. Ends early when `keep` says false. */
void ReadPoiCsv(tFileReader& in, const std::function<bool(const tPoiRecord&)>& keep);
/** Of a file with very many boxes, the first ones. */
tOverlayNode ReadOverlayFile(tFileReader& in);
