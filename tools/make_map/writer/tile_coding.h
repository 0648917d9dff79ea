#pragma once

#include <optional>
#include <span>

#include "make_map/writer/records.h"

/** Tiles have at most 512 by 512 samples, given row by row from the south. */
namespace mapmaker {

/** Red, green and blue of each pixel. `ratio` is how many times smaller it becomes; 0 loses
 *  nothing. */
tTileRecord PictureTile(int width, int height, std::span<const uint8_t> rgb, float ratio);

/** Metres, or none where nothing is known. Bit fields keep even heights only; the Huffman code is
 *  exact unless neighbours differ by more than 127 m. */
tTileRecord HeightTile(int width, int height, std::span<const std::optional<int>> metres,
                       tTileCoding coding);

}  // namespace mapmaker
