#pragma once

#include "make_chart/source/chart.h"
#include "make_chart/writer/bytes.h"

/** The three kinds of section of a legacy tile. Places are in units, inside the tile. */
namespace chartmaker {

struct tLegacyLabel {
  tPoint place;
  std::string text;
  /** Bit L for level L. */
  uint8_t levels = 0;
  bool isLarge = false;
  /** To the lower left corner of the text: fours of pixels, at most 28. */
  tPoint offset = {};
};

tBytes LineSection(const tPaths& lines);
tBytes SeedSection(const tPath& seeds);
/** Without its end, so that more blocks may follow. */
tBytes LabelBlocks(const std::vector<tLegacyLabel>& labels);

}  // namespace chartmaker
