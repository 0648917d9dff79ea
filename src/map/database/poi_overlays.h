#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/geo/mercator.h"
#include "core/text/string.h"
#include "graphics/skin_image.h"

class tFileReader;

/** What the points of one file share. */
struct tPoiSource {
  tString path;
  /** From the ".bmp" file of the same name; drawn in place of the symbol. */
  tSkinImage picture;
};

struct tPoiRecord {
  static constexpr std::int32_t kNoElevation = -10000;

  tString name, roadName;
  tMercatorPoint position;
  std::int32_t elevationFeet = kNoElevation;
  /** Of userdata/user_symbols.h. */
  int symbol = 20000;
  std::shared_ptr<const tPoiSource> source;
};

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
  std::vector<tPoiRecord> points;
  std::vector<tOverlayFile> boxFiles;

  void LoadOverlays();
};

/** One point a line. Without a line of headings: longitude, latitude, name, comment, elevation, symbol,
 *  road name. */
std::vector<tPoiRecord> ReadPoiCsv(tFileReader& in);
tOverlayNode ReadOverlayFile(tFileReader& in);
