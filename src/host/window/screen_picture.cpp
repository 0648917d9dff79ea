#include "host/window/screen_picture.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace host {
namespace {

constexpr int kWidth = kFrameSize.width();

// The loops are plain enough for the compiler to do many pixels at once.

void Light(const std::uint16_t* from, std::uint16_t gain, std::uint32_t* to) {
  const auto lit = [gain](int channel) {  // in 16 bits, of which the PC does most at once
    return static_cast<std::uint16_t>(static_cast<std::uint16_t>((channel & 31) * gain) >> 8);
  };
  for (int x = 0; x < kWidth; ++x) {
    const std::uint16_t high = 0xFF00 | lit(from[x] >> 10);
    const std::uint16_t low = lit(from[x] >> 5) << 8 | lit(from[x]);
    to[x] = static_cast<std::uint32_t>(high) << 16 | low;
  }
}

void Widen(const std::uint32_t* from, int block, std::uint32_t* to) {
  if (block == 2) {
    for (int x = 0; x < kWidth; ++x) to[2 * x] = to[2 * x + 1] = from[x];
    return;
  }
  for (int x = 0; x < kWidth; ++x, to += block) std::fill_n(to, block, from[x]);
}

}  // namespace

QImage ScreenPicture(const std::vector<std::uint16_t>& frame, int block, double light) {
  const auto gain = static_cast<std::uint16_t>(light * 256 * 255.5 / 31);  // 31 becomes 255
  std::array<std::uint32_t, kWidth> row;
  QImage picture(kFrameSize * block, QImage::Format_RGB32);
  const auto bytes = static_cast<std::size_t>(picture.bytesPerLine());
  uchar* to = picture.bits();
  for (int y = 0; y < kFrameSize.height(); ++y) {
    const std::uint16_t* from = frame.data() + y * kWidth;
    auto* line = reinterpret_cast<std::uint32_t*>(to);
    if (block == 1) {
      Light(from, gain, line);
    } else {
      Light(from, gain, row.data());
      Widen(row.data(), block, line);
    }
    for (int i = 1; i < block; ++i) std::memcpy(to + i * bytes, to, bytes);
    to += block * bytes;
  }
  return picture;
}

}  // namespace host
