#pragma once

#include "codec/jpeg2000/block_decoder.h"
#include "codec/jpeg2000/decoder.h"

/** Rebuilds a tile and hands the part of its rows that lies in each component's window to the row
 *  function, from top to bottom and channel by channel. */
void J2kDeliverTile(tJ2kDecoder& decoder, const tJ2kTile& tile, const tJ2kVector<tJ2kRect>& windows,
                    tJ2kBlockDecoder& blocks);
