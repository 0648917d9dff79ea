#include <array>

#include "core/little_endian.h"
#include "graphics/pictures/picture.h"

std::vector<tPictureFrame> ReadBmp(std::span<const std::uint8_t> file) {
  constexpr std::size_t kFileHeader = 14, kHeader = 40;
  if (file.size() < kFileHeader + kHeader || file[0] != 'B' || file[1] != 'M') return {};
  const auto number = [&](std::size_t at) { return LoadLittle<std::int32_t>(&file[at]); };
  const auto pixelsAt = static_cast<std::uint32_t>(number(10));
  const auto headerSize = static_cast<std::uint32_t>(number(14));
  const std::int64_t width = number(18);
  const std::int64_t rows = number(22);  // below 0: the top row comes first
  const std::int64_t height = rows < 0 ? -rows : rows;
  const int bits = LoadLittle<std::uint16_t>(&file[28]);
  const bool plain = number(30) == 0;
  constexpr int kLongestSide = 8192;
  if (!plain || headerSize < kHeader || width < 1 || height < 1 || width > kLongestSide ||
      height > kLongestSide ||
      (bits != 1 && bits != 4 && bits != 8 && bits != 16 && bits != 24 && bits != 32)) {
    return {};
  }
  const std::size_t rowBytes = static_cast<std::size_t>((width * bits + 31) / 32 * 4);
  if (pixelsAt > file.size() || rowBytes * height > file.size() - pixelsAt) return {};

  std::array<tPixel, 256> colours{};
  const std::size_t coloursAt = kFileHeader + headerSize;
  for (std::size_t i = 0; bits <= 8 && i < std::size_t{1} << bits; ++i) {
    const std::size_t at = coloursAt + 4 * i;
    if (at + 4 <= pixelsAt) colours[i] = PicturePixel({file[at + 2], file[at + 1], file[at]});
  }

  const tPixmap picture({static_cast<int>(width), static_cast<int>(height)});
  if (!picture) return {};
  for (int y = 0; y < height; ++y) {
    const std::uint8_t* row = &file[pixelsAt + rowBytes * y];
    tPixel* out = picture.Row(static_cast<int>(rows < 0 ? y : height - 1 - y));
    for (int x = 0; x < width; ++x) {
      if (bits <= 8) {
        const int firstBit = x * bits;
        out[x] = colours[row[firstBit / 8] >> (8 - bits - firstBit % 8) & ((1 << bits) - 1)];
      } else if (bits == 16) {
        out[x] = PicturePixel(UnpackRgb(LoadLittle<std::uint16_t>(row + 2 * x)));
      } else {
        const std::uint8_t* p = row + x * (bits / 8);
        out[x] = PicturePixel({p[2], p[1], p[0]});
      }
    }
  }
  return {{picture, 0}};
}
