#pragma once

#include "map/chart_engine/drawing/light_sectors.h"
#include "map/chart_engine/drawing/paint_map.h"
#include "map/chart_engine/symbols/symbol.h"

namespace chart {

/** Draws the layers of points of one map: soundings, annotations, aids and all other symbols. */
class tPointPainter {
 public:
  explicit tPointPainter(const tPainting& painting);
  void Paint(const tLayer& layer);

 private:
  void PaintAnnotation(const tLayer& layer, const tFeature& feature, tPoint at);
  void PaintAid(const tFeature& feature, tPoint at);
  void FinishAids();
  void NoteName(tPoint at);

  const tPainting& painting;
  const tSymbolStyle style;
  const tInk ink;
  tAttributes attributes;

  /** The aids at one place, so far. */
  struct tAids {
    tPoint at;
    bool carryLights = false;
    std::vector<tLightSector> sectors = {};
  };
  std::optional<tAids> aids;
};

}  // namespace chart
