#pragma once

#include "codec/jpeg2000/image.h"
#include "codec/jpeg2000/stream.h"

/** Reads the marker segments from `start` up to the first tile-part. */
void J2kReadMainHeader(tJ2kStream& stream, uint32_t start, tJ2kImage& image);

struct tJ2kTilePart {
  uint32_t tile;
  uint32_t position;  // of its first marker
  uint32_t end;       // 0: it runs to the end of the codestream
  uint32_t order;     // among all tile-parts
};

/** Throws when no tile-part of this picture starts here. */
tJ2kTilePart J2kReadTilePartStart(tJ2kStream& stream, uint32_t position, const tJ2kImage& image);

/** Takes the changes that a tile-part makes for its tile, and returns where its packets begin.
 *  `packedHeaders` gets the places of packet headers that stand in this header. */
uint32_t J2kReadTilePartHeader(tJ2kStream& stream, const tJ2kTilePart& part, const tJ2kImage& image,
                               tJ2kTileCoding& coding, tJ2kVector<tJ2kStretch>& packedHeaders);

/** Whether the codestream's last marker stands here, or nothing at all. */
bool J2kIsEndOfCodestream(tJ2kStream& stream, uint32_t position);
