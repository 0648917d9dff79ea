#pragma once

#include "map/database/render/view_maps.h"
#include "map/database/view_raster.h"

/** The tile of a run, from the cache if it is there. Without `decode` it may lack its samples. */
tAT5RasterTile ReadTile(const tViewRun& run, bool decode);
/** Valid as long as the tile. */
tWorldRaster<std::uint16_t> RasterOf(const tAT5RasterTile& tile, const tMercatorRect& block);
/** The small maps of the pages for flying stay plain. */
bool ShowsTiles(int window);
