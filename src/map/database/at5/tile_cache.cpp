#include "map/database/at5/tile_cache.h"

#include "core/kernel_lock.h"
#include "core/trace.h"
#include "host/clock.h"

tAT5RasterTile tAT5TileCache::GetTile(int map, tAT5Reader& in, const tAT5RasterTile& pattern,
                                      bool decode) {
  const std::int32_t position = in.FilePosition();
  {
    const tKernelLock lock;
    for (tRow& row : rows) {
      if (row.map != map || row.position != position) continue;
      row.lastPicture = picture;
      return row.tile;
    }
  }
  tAT5RasterTile tile = pattern;
  if (!decode) {
    tile.Read(in, tile.mask & ~tAT5RasterTile::kBulk);
    return tile;
  }
  const std::int64_t begun = host::TheClock().Milliseconds();
  ReadObject(in, tile);
  if (!in.IsGood()) return {};
  const std::int64_t read = host::TheClock().Milliseconds();
  DecodeRasterTile(tile);
  DbgPrintf("Rd: %d | Dc: %d", int(read - begun), int(host::TheClock().Milliseconds() - read));
  if (tile.samples) Keep(map, position, tile);
  return tile;
}

void tAT5TileCache::Keep(int map, std::int32_t position, const tAT5RasterTile& tile) {
  const tKernelLock lock;
  for (int passed = 0; passed < kTiles && rows[oldest].lastPicture == picture; ++passed) {
    oldest = (oldest + 1) % kTiles;
  }
  rows[oldest] = {map, position, picture, tile};
  oldest = (oldest + 1) % kTiles;
}

void tAT5TileCache::BeginPicture() {
  const tKernelLock lock;
  ++picture;
}

void tAT5TileCache::Clear() {
  const tKernelLock lock;
  rows.fill({});
}

tAT5TileCache& TileCache() {
  static tAT5TileCache& cache = *new tAT5TileCache;
  return cache;
}
