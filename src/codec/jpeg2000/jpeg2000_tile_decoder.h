#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

/** Decodes the picture tiles of raster maps into RGB565 pixels. There is one for the whole unit:
 *  all tiles take turns on its memory, so that a tile costs no search for free blocks and leaves
 *  nothing behind. A task that decodes gives way to more urgent ones all the while. */
class tJpeg2000TileDecoder {
 public:
  static constexpr int32_t kPixels = 512 * 512;

  /** Null when the device heap has no memory for it yet. */
  static tJpeg2000TileDecoder* GetInstance();

  /** Fills `output`, which holds kPixels, with rows of `stride` pixels. False when the tile is
   *  damaged or does not fit; the pixels then are those that came before the fault, over black. */
  bool DecodeTile(const uint8_t* source, int32_t length, int32_t stride, uint16_t* output);

  tJpeg2000TileDecoder(const tJpeg2000TileDecoder&) = delete;
  tJpeg2000TileDecoder& operator=(const tJpeg2000TileDecoder&) = delete;

 private:
  struct tCanvas {
    uint16_t* pixels;
    int32_t stride;
  };
  struct tSource {
    const uint8_t* bytes;
    uint32_t length;
  };

  explicit tJpeg2000TileDecoder(void* firstChunk) : chunks{firstChunk} {}

  static void* ArenaAlloc(std::size_t size, void* decoder);
  static int32_t ArenaFree(void* block, void* decoder);
  static uint32_t ReadSourceBytes(void* destination, uint32_t offset, uint32_t length,
                                  void* source);
  static int32_t WriteRgb565Row(const void* samples, int32_t channel, int32_t row, int32_t column,
                                int32_t count, void* canvas);
  void ResetArena();

  // Memory is only ever taken from the end of the last chunk. One chunk stays from tile to tile.
  std::vector<void*> chunks;
  std::size_t used = 0;          // of the last one
  std::size_t furtherBytes = 0;  // of all but the first
};
