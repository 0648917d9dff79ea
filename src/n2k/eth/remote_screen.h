#pragma once

#include <functional>

#include "n2k/eth/frames.h"

class tCanvas;

/** The screen of another unit, as its datagrams bring it: each has the picture's width and height, the
 *  row that it begins with, the bits of a pixel, and then pixels. */
class tRemoteScreen {
 public:
  /** A datagram that does not fit into a screen of 800 x 600 changes nothing. */
  bool Take(tBytes datagram);
  /** Pictures of 16 bits a pixel, in the top left corner. */
  void Draw(tCanvas& canvas) const;
  tBytes Pixels() const { return pixels; }

  /** Cuts a picture of 16 bits a pixel, at most 720 of them a row, into datagrams. */
  static void Cut(tBytes picture, std::uint32_t width, const std::function<void(tBytes)>& send);

 private:
  std::uint32_t width = 0;
  std::uint32_t height = 0;
  int bitsPerPixel = 0;
  tByteVector pixels;
};
