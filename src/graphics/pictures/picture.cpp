#include "graphics/pictures/picture.h"

std::vector<tPictureFrame> ReadPicture(std::span<const std::uint8_t> file) {
  if (file.size() < 2) return {};
  if (file[0] == 'G') return ReadGif(file);
  if (file[0] == 'B') return ReadBmp(file);
  const tPixmap photo = DecodeJpegMemory(file);
  return photo ? std::vector<tPictureFrame>{{photo, 0}} : std::vector<tPictureFrame>{};
}
