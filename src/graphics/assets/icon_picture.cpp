#include "graphics/assets/icon_picture.h"

#include <algorithm>
#include <utility>

#include "core/embed.h"

// The number of icons in 16 bytes, the icons, then the pixels of all.
EMBED_FILE(iconData, ASSET_DATA);

std::span<const tIconPicture> tIconPicture::All() {
  return {reinterpret_cast<const tIconPicture*>(iconData + 16),
          *reinterpret_cast<const uint32_t*>(iconData)};
}

const tIconPicture* tIconPicture::Find(int set, int number) {
  auto all = All();
  auto key = std::pair(set, number);
  auto place = [](const tIconPicture& icon) { return std::pair<int, int>(icon.set, icon.number); };
  auto found = std::ranges::lower_bound(all, key, {}, place);
  return found != all.end() && place(*found) == key ? &*found : nullptr;
}

std::span<const uint16_t> tIconPicture::Pixels() const {
  auto all = All();
  auto pixels = reinterpret_cast<const uint16_t*>(all.data() + all.size());
  return {pixels + firstPixel, size_t(width) * height};
}
