#pragma once

#include <vector>

#include "core/geo/view_transform.h"
#include "map/database/at5/run_reader.h"

struct tMapDrawJob;

/** A section that a view shows, with those of its blocks that lie in it. */
struct tMapSelection {
  tRef<tAT5Library> library;
  const tAT5Section* section = nullptr;
  std::vector<tAT5Block> blocks = {};
};

/** A run that is drawn or searched, and where it lies. */
struct tViewRun : tAT5Run {
  const tAT5Library& library;
  const tMercatorRect& block;
  tAT5RunReader& reader;

  /** Calls take(feature, file position) for each; see tAT5RunReader. */
  void ForEach(auto& record, auto take) const { reader.ForEach(library, *this, record, take); }
};

/** The maps of one view, chosen once for all its layers. */
class tViewMaps {
 public:
  /** The best first. */
  std::vector<tMapSelection> selection;
  tAT5RunReader reader;

  /** Calls take(tViewRun) for the runs that the user shows, that are drawn at this scale, and that
   *  isWanted(definition) takes. */
  void ForEachRun(const tMapSelection& map, float scale, auto isWanted, auto take) {
    for (const tAT5Block& block : map.blocks) {
      for (const tAT5Run& run : block.runs) {
        if (isWanted(*run.definition) && run.definition->IsDrawnAt(scale) &&
            map.library->HasLayerFlag(run.feature, tAT5Library::kShown)) {
          take(tViewRun{run, *map.library, block.place, reader});
        }
      }
    }
  }

  void Clear() {
    selection.clear();
    reader.CloseFiles();
  }
};

/** Begins a picture: decides between charts and maps, chooses sections and blocks, and lays the paper
 *  that they are drawn on. */
void PrepareViewMaps(tMapDrawJob& job);
