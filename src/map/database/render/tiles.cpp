#include "map/database/render/tiles.h"

#include "map/database/at5/tile_cache.h"
#include "map/database/render/elevation_colour.h"
#include "map/database/render/layer_painter.h"
#include "ui/toolkit/page_layout_settings.h"

tAT5RasterTile ReadTile(const tViewRun& run, bool decode) {
  tAT5Reader& in = run.reader.FileOf(run.library);
  in.SeekTo(run.position);
  return TileCache().GetTile(run.library.index, in, *run.definition->Template<tAT5RasterTile>(),
                             decode);
}

tWorldRaster<std::uint16_t> RasterOf(const tAT5RasterTile& tile, const tMercatorRect& block) {
  return {block, {tile.width, tile.height}, {tile.samples.Get(), std::size_t(tile.samples.Size())}};
}

bool ShowsTiles(int window) {
  return window < 3 || kPageLayoutSettings.Load().use != tPageLayoutSettings::kAviation;
}

void tLayerPainter::DrawRasterTile(const tViewRun& run) {
  if (!ShowsTiles(job.window)) return;
  const tAT5RasterTile tile = ReadTile(run, subLevel > 0);
  if (subLevel == 0) {
    terrain.lowestSum += tile.lowest;
    terrain.highestSum += tile.highest;
    ++terrain.tiles;
  } else if (tile.kind == tile.kPicture) {
    DrawColourRaster(canvas, view, RasterOf(tile, run.block));
    job.slot.photos.push_back(run.block);
  } else if (tile.kind == tile.kHeights) {
    const std::int64_t lowest = terrain.lowestSum / terrain.tiles;
    const std::int64_t highest = terrain.highestSum / terrain.tiles;
    DrawTerrainRaster(canvas, view, RasterOf(tile, run.block),
                      {.base = static_cast<int>(lowest + tile.kSeaLevel),
                       .step = static_cast<int>((highest - lowest) / 3),
                       .window = job.window,
                       .colourOf = ElevationColour});
  }
}
