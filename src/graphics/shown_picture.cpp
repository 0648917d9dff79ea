#include "graphics/shown_picture.h"

#include "core/kernel_lock.h"
#include "graphics/display.h"

tPixmap tShownPicture::Shown() {
  if (!source || tDisplay::ShowsPlainColours()) return source;
  if (shown && lookSeen == tDisplay::LookChanges()) return shown;
  const unsigned look = tDisplay::LookChanges();
  tPixmap fresh(source.Size());
  if (!fresh) return source;
  // Neighbours are mostly alike, and one look-up serves them all.
  tPixel last = kTransparentPixel, lastShown = kTransparentPixel;
  for (int y = 0; y < source.height; ++y) {
    KernelSafePoint();
    const tPixel* from = source.Row(y);
    tPixel* to = fresh.Row(y);
    for (int x = 0; x < source.width; ++x) {
      if (from[x] != last) {
        last = from[x];
        lastShown = IsMark(last) ? last : tDisplay::Shown(UnpackRgb(last));
      }
      to[x] = lastShown;
    }
  }
  lookSeen = look;
  shown = fresh;
  return fresh;
}
