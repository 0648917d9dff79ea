// links: graphics
#include "fuzz/fuzz.h"
#include "graphics/pictures/picture.h"

static volatile unsigned seen;  // every pixel is read, so that one outside its picture shows

static bool AreSound(const std::vector<tPictureFrame>& frames) {
  for (const auto& frame : frames) {
    if (!frame.pixels || frame.pixels.Size().IsEmpty() || frame.delayMs < 0) return false;
    for (int y = 0; y < frame.pixels.height; ++y) {
      for (int x = 0; x < frame.pixels.width; ++x) seen = frame.pixels.Row(y)[x];
    }
  }
  return true;
}

bool FuzzGif(std::span<const std::uint8_t> bytes) { return AreSound(ReadGif(bytes)); }
bool FuzzBmp(std::span<const std::uint8_t> bytes) { return AreSound(ReadBmp(bytes)); }
bool FuzzJpeg(std::span<const std::uint8_t> bytes) {
  const tPixmap small = DecodeJpegMemory(bytes, {7, 7});
  if (small && (small.width > 7 || small.height > 7)) return false;
  const tPixmap whole = DecodeJpegMemory(bytes);
  return !whole || AreSound({{whole, 0}});
}
FUZZ(FuzzGif, {})
FUZZ(FuzzBmp, {})
FUZZ(FuzzJpeg, {})
