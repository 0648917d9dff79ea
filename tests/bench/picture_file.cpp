#include "bench/picture_file.h"

#include <png.h>

#include <vector>

bool WritePng(const std::string& path, const std::uint16_t* pixels, int width, int height,
              int stride) {
  const auto wide = [](int five) { return static_cast<std::uint8_t>(five << 3 | five >> 2); };
  std::vector<std::uint8_t> rgb;
  rgb.reserve(static_cast<std::size_t>(width) * height * 3);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      const std::uint16_t p = pixels[static_cast<std::ptrdiff_t>(y) * stride + x];
      for (const int channel : {p >> 10 & 31, p >> 5 & 31, p & 31}) rgb.push_back(wide(channel));
    }
  }
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = width;
  image.height = height;
  image.format = PNG_FORMAT_RGB;
  return png_image_write_to_file(&image, path.c_str(), 0, rgb.data(), 0, nullptr) != 0;
}
