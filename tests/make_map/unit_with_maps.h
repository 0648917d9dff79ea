#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/geo/view_transform.h"
#include "graphics/pixel.h"
#include "make_map/writer/map.h"
#include "map/database/at5/block_grid.h"

/** One unit for the whole test program, with the maps that the build made. */
namespace bench {

using tMapCheck = std::function<void(const tAT5Library& library, tAT5Reader& in)>;

/** Runs the check as a task, on the map of that name. */
void WithMap(const std::string& name, const tMapCheck& check);
/** The same with a map that lies in Maps0 for that time. */
void WithMap(const mapmaker::tMap& map, const tMapCheck& check);

// ---- inside a check

constexpr int kMapWindow = 2;  // no page draws into it

/** 801 by 601 pixels. */
tViewTransform ViewOf(mapmaker::tPoint centre, double groundMetresPerPixel, int rotation = 0);
/** All layers below `endLayer`, in rows from the top. The cursor may then be asked about it. */
std::vector<tPixel> DrawMaps(const tViewTransform& view, int endLayer = 1000);
/** The first line of what the cursor says there, from close by. */
std::string NameAt(mapmaker::tPoint point);

mapmaker::tPath PathOf(const tAT5VertexBlock& block);

/** All records of one definition, in the order of the file. */
template <class tFeature>
std::vector<tFeature> FeaturesOf(const tAT5Library& library, tAT5Reader& in, int definition) {
  std::vector<tFeature> features;
  tAT5GridWalk walk(library, in);
  walk.isWanted = [](const tMercatorRect&) { return true; };
  walk.visit = [&](const tAT5Block& block) {
    for (const tAT5Run& run : block.runs) {
      if (run.feature != definition) continue;
      for (in.SeekTo(run.position); in.Position() < run.position + run.length && in.IsGood();) {
        library.ReadFeature(in, features.emplace_back(*library.TemplateOf<tFeature>(definition)));
      }
      if (in.Position() != run.position + run.length) features.clear();
    }
    return true;
  };
  for (const tAT5Section& section : library.sections) walk.Walk(section);
  return features;
}

}  // namespace bench
