#include "graphics/display.h"
#include "graphics/graphics.h"
#include "graphics/icon_set.h"

bool tGraphics::ReserveIconSet(int set, int icons, int aliases) {
  tIconSet* s = tIconSet::Of(set);
  constexpr int kMost = 32767;  // callers keep 16-bit numbers
  if (!s || icons > kMost || aliases > kMost) return false;
  if (icons > static_cast<int>(s->icons.size())) s->icons.resize(icons);
  if (aliases > static_cast<int>(s->aliases.size())) s->aliases.resize(aliases, -1);
  return true;
}

bool tGraphics::SetIcon(int set, int icon, const tBitmap& bitmap, tScreenPoint hotSpot) {
  if (!bitmap || icon < 0) return false;
  const tSize size = bitmap.GetSize();
  const tPixmap picture(size);
  if (!picture) return false;
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      const std::uint8_t index = bitmap.Row(y)[x];
      picture.Row(y)[x] =
          index == kNoColour ? kTransparentPixel : PackRgb(tDisplay::PaletteRgb(index));
    }
  }
  if (!ReserveIconSet(set, icon + 1)) return false;
  tIconSet::Of(set)->icons[icon] = std::make_unique<tIcon>(tShownPicture(picture), hotSpot);
  return true;
}

bool tGraphics::SetIconAlias(int set, int alias, int icon) {
  if (alias < 0 || !ReserveIconSet(set, 0, alias + 1)) return false;
  tIconSet::Of(set)->aliases[alias] = icon;
  return true;
}

void tGraphics::ClearIconSet(int set) {
  if (tIconSet* s = tIconSet::Of(set)) *s = {};
}

int tGraphics::IconCount(int set) {
  const tIconSet* s = tIconSet::Of(set);
  return s ? static_cast<int>(s->icons.size()) : 0;
}

tSize tGraphics::GetIconSize(int set, int icon) {
  tIconSet* s = tIconSet::Of(set);
  const tIcon* found = s ? s->Find(icon) : nullptr;
  return found ? found->picture.Size() : tSize{};
}

tPixmap tGraphics::IconPixmap(int set, int icon) {
  tIconSet* s = tIconSet::Of(set);
  tIcon* found = s ? s->Find(icon) : nullptr;
  return found ? found->picture.Shown() : tPixmap();
}
