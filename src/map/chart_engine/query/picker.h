#pragma once

#include <optional>
#include <vector>

#include "map/chart_engine/features/feature_walk.h"

namespace chart {

struct tPickFilter {
  /** By the layer's category. */
  std::optional<uint8_t> layer = {};
  bool hiddenLayersToo = false;
  std::optional<tClass> objectClass = {};
  std::optional<uint32_t> uniqueId = {};
  /** Which points. */
  bool soundings = true;
  bool otherPoints = true;
  /** Lines by their nearest corner; of the areas only the
   *  first, and by its box. */
  bool rough = false;
};

struct tPick {
  /** Lives as long as the picker. */
  const tLayer* layer;
  tFeature feature;
  /** Nautical miles for a point or a rough area, pixels for a line, else 0. */
  double distance;
  /** The pixel of the feature that is nearest. */
  tPoint nearest;
};

/** Finds what lies at a place, among the features of an nv2 map that a lens sees. */
class tPicker {
 public:
  tPicker(tChartBytes& bytes, const tLens& lens, tPace& pace);

  /** The points, the lines, or the areas that hold the place: the nearest first, and equals in the
   *  order of drawing. */
  std::vector<tPick> Pick(tShape shape, tPoint metres, const tPickFilter& filter = {});

 private:
  tChartBytes& bytes;
  const tLens& lens;
  tPace& pace;
  const std::vector<tLayer> layers;
};

}  // namespace chart
