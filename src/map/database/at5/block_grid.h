#pragma once

#include <functional>
#include <set>
#include <vector>

#include "core/pace.h"
#include "map/database/at5/library.h"

/** The records of one definition that a block has, one after the other. */
struct tAT5Run {
  int feature = 0;
  const tAT5FeatureDefinition* definition = nullptr;
  std::int32_t position = 0;
  std::int32_t length = 0;
};

struct tAT5Block {
  tMercatorRect place;
  /** Of the block of the section's own grid that it lies in, or is. */
  tMercatorRect outermost;
  /** By rising layer. */
  std::vector<tAT5Run> runs;
};

/** Goes through the blocks of a section, and through the grids inside them: rows from the south, a
 *  block after those that it holds. Whatever the file says, no grid is read twice, and the blocks end
 *  when they claim the same bytes too often. */
class tAT5GridWalk {
 public:
  static constexpr int kDeepest = 8;

  tAT5GridWalk(const tAT5Library& library, tAT5Reader& in)
      : library(library), in(in), pace(in.Size()) {}

  /** Asked for rows, and then for their blocks. */
  std::function<bool(const tMercatorRect&)> isWanted;
  /** May use the reader. False ends the walk. */
  std::function<bool(tAT5Block&)> visit;
  int mostBlocksOfAGrid = 1 << 30;

  /** False when the visitor has ended it. */
  bool Walk(const tAT5Section& section) { return WalkGrid(section.gridPosition, nullptr, 0); }

 private:
  struct tCell {
    tMercatorRect place;
    std::int64_t position;
    std::int32_t length;
  };
  bool WalkGrid(std::int64_t position, const tMercatorRect* outermost, int depth);
  std::vector<tCell> ReadWantedCells();
  std::vector<tAT5Run> ReadRuns(const tCell& cell);

  const tAT5Library& library;
  tAT5Reader& in;
  tPace pace;
  std::set<std::int64_t> grids;
};
