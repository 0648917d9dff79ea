#pragma once

#include <array>

#include "map/database/at5/raster_tile.h"

/** The tiles that were decoded last, of all maps. The oldest makes room for a new one, unless the
 *  picture that is being drawn has used it. For any task. */
class tAT5TileCache {
 public:
  static constexpr int kTiles = 40;

  /** The tile at which the reader of this map stands. Without `decode` it may lack its samples. */
  tAT5RasterTile GetTile(int map, tAT5Reader& in, const tAT5RasterTile& pattern, bool decode);

  void BeginPicture();
  /** Maps have other numbers from now on. */
  void Clear();

 private:
  struct tRow {
    int map = -1;
    std::int32_t position = 0;
    unsigned lastPicture = 0;
    tAT5RasterTile tile;
  };
  void Keep(int map, std::int32_t position, const tAT5RasterTile& tile);

  // Under the kernel lock.
  std::array<tRow, kTiles> rows;
  int oldest = 0;
  unsigned picture = 1;
};

tAT5TileCache& TileCache();
