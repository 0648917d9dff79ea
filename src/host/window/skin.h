#pragma once

#include <QRect>
#include <span>

#include "host/device_key.h"

namespace host {

struct tSkinKey {
  tDeviceKey key;
  QRect place;
};

/** A picture of the case and where its parts lie in it. */
struct tSkin {
  /** Stem of the picture's name in assets/skins. */
  const char* name;
  QSize size;
  QRect screen;
  QRect brandLabel;
  QRect productLabel;
  std::span<const tSkinKey> keys;

  /** Null between the keys. */
  const tSkinKey* KeyAt(QPoint point) const;
};

extern const tSkin kLargeSkin;
/** For narrow desktops; the frame is scaled into its screen. */
extern const tSkin kSmallSkin;

}  // namespace host
