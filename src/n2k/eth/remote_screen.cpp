#include "n2k/eth/remote_screen.h"

#include <algorithm>

#include "graphics/canvas.h"

namespace {

constexpr std::uint32_t kMostWidth = 800;
constexpr std::uint32_t kMostHeight = 600;
constexpr int kColourBits = 16;
constexpr std::size_t kRoom = kMostWidth * kMostHeight * kColourBits / 8;
constexpr std::size_t kHeaderBytes = 13;
/** What a frame holds beside all headers. */
constexpr std::size_t kMostPixelBytes = 1440;

}  // namespace

bool tRemoteScreen::Take(tBytes datagram) {
  if (datagram.size() < kHeaderBytes) return false;
  const std::uint32_t columns = ReadBig(datagram, 0, 4);
  const std::uint32_t rows = ReadBig(datagram, 4, 4);
  const std::uint8_t bits = datagram[12];
  if (columns > kMostWidth || rows > kMostHeight) return false;
  const std::uint64_t at = std::uint64_t{columns} * bits * ReadBig(datagram, 8, 4) / 8;
  const tBytes block = datagram.subspan(kHeaderBytes);
  if (at + block.size() > kRoom) return false;
  width = columns;
  height = rows;
  bitsPerPixel = bits;
  pixels.resize(kRoom);
  std::ranges::copy(block, pixels.begin() + static_cast<std::ptrdiff_t>(at));
  return true;
}

void tRemoteScreen::Draw(tCanvas& canvas) const {
  if (bitsPerPixel != kColourBits || width == 0 || height == 0) return;
  const tPixmap picture(tSize{static_cast<int>(width), static_cast<int>(height)});
  if (!picture) return;
  for (std::uint32_t y = 0; y < height; ++y) {
    for (std::uint32_t x = 0; x < width; ++x) {
      picture.Row(static_cast<int>(y))[x] = LoadLittle<std::uint16_t>(&pixels[2 * (y * width + x)]);
    }
  }
  canvas.DrawPixmap(0, 0, picture);
}

void tRemoteScreen::Cut(tBytes picture, std::uint32_t width,
                        const std::function<void(tBytes)>& send) {
  const std::size_t rowBytes = width * kColourBits / 8;
  if (rowBytes == 0 || rowBytes > kMostPixelBytes) return;
  const auto rows = static_cast<std::uint32_t>(picture.size() / rowBytes);
  const auto rowsEach = static_cast<std::uint32_t>(kMostPixelBytes / rowBytes);
  for (std::uint32_t row = 0; row < rows; row += rowsEach) {
    tByteVector datagram;
    for (const std::uint32_t number : {width, rows, row}) AppendBig(datagram, number, 4);
    datagram.push_back(kColourBits);
    Append(datagram, Head(Tail(picture, row * rowBytes), rowsEach * rowBytes));
    send(datagram);
  }
}
