#pragma once

#include <optional>
#include <vector>

#include "map/database/map_draw_job.h"
#include "map/database/render/block_transform.h"
#include "map/database/render/line_pen.h"
#include "map/database/render/marked_objects.h"
#include "map/database/render/view_maps.h"

/** Draws one layer: sub-level after sub-level over all maps of the view, so that what lies in a higher
 *  one covers its neighbours in other blocks too. Each type of feature has a source file of its own. */
class tLayerPainter {
 public:
  explicit tLayerPainter(tMapDrawJob& job);
  void Draw(int subLevels);

 private:
  /** Areas of one look are filled together. */
  struct tFill {
    const tAT5Library* library;
    int colour;
    std::optional<int> patternIcon;
    bool operator==(const tFill&) const = default;
  };
  /** Comes on top of all roads. */
  struct tRoadSymbol {
    const tAT5Library* library;
    int feature;
    std::int32_t symbol;
    tString name;
    tScreenPoint pixel;
    int angle;
  };
  /** Of the tiles of the view, and of one imagined tile that keeps flat land from looking steep. */
  struct tTerrain {
    std::int64_t lowestSum = 0, highestSum = 10000;
    int tiles = 1;
  };

  void DrawSubLevels(int count);
  void DrawRun(const tViewRun& run, const tBlockTransform& transform);

  // areas.cpp
  void DrawAreaRun(const tViewRun& run, const tBlockTransform& transform);
  void DrawAreaFeatures(const tViewRun& run, const tBlockTransform&, const tAT5FillStyle& style);
  void DrawLineFeatures(const tViewRun& run, const tBlockTransform&,
                        const tAT5LineStyleAttributes&);
  void FillPendingAreas();
  // roads.cpp
  void DrawRoadFeatures(const tViewRun& run, const tBlockTransform& transform);
  const tAT5PointStyleAttributes* LinkedStyle(const tAT5Library& library, int feature) const;
  void DrawQueuedRoadSymbols();
  // points.cpp
  void DrawPointFeatures(const tViewRun& run);
  void DrawStation(const tAT5Library& library, const tAT5PointFeature& point, tScreenPoint pixel);
  // tiles.cpp
  void DrawRasterTile(const tViewRun& run);

  tMapDrawJob& job;
  tCanvas& canvas;
  const tViewTransform& view;
  const float scale, pointScale;
  const tMapColours colours;
  const tMarkedObjects routeObjects;

  int subLevel = 0;
  /** Outlines again, over the fills. */
  bool isSecondPass = false;
  std::optional<tFill> pendingFill;
  std::vector<tRoadSymbol> roadSymbols;
  /** Pixels of road since the last symbol. */
  double labelCarry = 0;
  tTerrain terrain;
};
