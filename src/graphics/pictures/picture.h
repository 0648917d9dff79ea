#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "graphics/pixmap.h"

/** One picture of a file. Moving ones have several, each whole by itself. */
struct tPictureFrame {
  tPixmap pixels;
  int delayMs = 0;  // until the next; 0: it stands
};

/** Readers of picture files. They take any bytes: what is damaged, or larger than the device heap
 *  can hold, gives no frame. Clear parts, and pure magenta, have the value 255. */
std::vector<tPictureFrame> ReadGif(std::span<const std::uint8_t> file);
std::vector<tPictureFrame> ReadBmp(std::span<const std::uint8_t> file);

/** Shrunk to fit into `room`, never enlarged, its proportions kept; empty room is any size. */
tPixmap DecodeJpegMemory(std::span<const std::uint8_t> file, tSize room = {});
/** From an open file of the FAT drives, read from its start. */
tPixmap DecodeJpegFile(int fatHandle, tSize room = {});

/** Any of the three, told by its first bytes. */
std::vector<tPictureFrame> ReadPicture(std::span<const std::uint8_t> file);

constexpr tPixel PicturePixel(tRgb colour) {
  return colour == tRgb{255, 0, 255} ? kTransparentPixel : PackRgb(colour);
}
