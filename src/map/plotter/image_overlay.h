#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/geo/view_transform.h"
#include "graphics/canvas.h"

class tFileReader;

/** A picture of a part of the world on a card (".lrm"), laid over the map: a tree of tiles, finer from
 *  level to level, with colours of its own. Only the tree is kept in memory. */
class tImageOverlay {
 public:
  /** Nothing when the file is none; tiles that are damaged are left out. */
  static std::optional<tImageOverlay> Read(tFileReader& file, std::int32_t fileId);

  /** The coarsest tiles that are finer than the view's pixels. */
  void Draw(tCanvas& canvas, const tViewTransform& view) const;
  void Draw(tCanvas& canvas, const tViewTransform& view, tFileReader& file) const;

 private:
  struct tTile {
    tMercatorRect place;
    tSize size = {};
    std::int32_t dataOffset = 0, storedSize = 0;
    std::vector<tTile> children = {};
  };

  /** `budget`: how many more tiles the file has room for. Offsets may lead in circles. */
  static void ReadTile(tFileReader& file, tTile& tile, int depth, int& budget);
  /** Indexes of colours, row by row from the south; none when the tile is damaged. */
  static std::vector<std::uint8_t> ReadPixels(tFileReader& file, const tTile& tile);
  static void Choose(const tTile& tile, const tViewTransform& view,
                     std::vector<const tTile*>& chosen);

  std::int32_t fileId = 0;
  std::vector<tRgb> colours;
  tTile root;
};

/** Those of all drives. */
std::vector<std::shared_ptr<const tImageOverlay>> FindImageOverlays();
