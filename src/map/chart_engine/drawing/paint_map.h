#pragma once

#include <array>

#include "core/pace.h"
#include "map/chart_engine/drawing/options.h"
#include "map/chart_engine/file/chart_file.h"
#include "map/chart_engine/surface/surface.h"
#include "map/chart_engine/util/depth.h"
#include "map/chart_engine/view/lens.h"

namespace chart {

/** The short name of a point, such as a light's character, and the pixel where it was drawn. */
struct tNameLabel {
  tPoint at;
  std::string name;
};

/** All that it takes to draw one map. The surface has the size of the lens's viewport. */
struct tPainting {
  tChartFile& file;
  const tLens& lens;
  const tOptions& options;
  tSurface& surface;
  tPace& pace;
  /** When given, it gets the first 500 short names. */
  std::vector<tNameLabel>* names = nullptr;
  /** The maps that are going to lie over this one. */
  std::span<const tLens> above = {};

  /** Whether one of them would cut through a text that begins there, so that 41 reads 4. */
  bool IsCut(tPoint at, size_t letters, uint8_t face) const;
  bool IsCut(tPoint at, const tSounding& sounding) const;
};

/** Draws a map of an nv2 file over what the surface holds. Whatever can't be read is left out,
 *  and then the whole map is hatched. */
void PaintMap(const tPainting& painting);

/** The pixels of a map's corners, going round. */
std::array<tPoint, 4> CornersOfMap(const tLens& lens);

}  // namespace chart
