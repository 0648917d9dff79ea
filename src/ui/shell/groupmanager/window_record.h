#pragma once

#include <map>

#include "graphics/rect.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_handle.h"
#include "userdata/data_ident.h"

/** A window on the screen: a page of the group that is shown, or a popup over it. */
struct tWindowRecord {
  tWindowHandle window;
  tWindowKey key;
  tRect place{0, 0, 799, 599};
  // As the window said when it was made.
  bool selectable = false;
  bool configurable = false;
  bool opaque = false;

  /** Popups: drawn, and given keys. */
  bool active = true;
  /** Gets every key press at once, also while others are held. */
  bool takesAllKeys = false;
  /** Which held keys repeat, by their device code, and every how many milliseconds. */
  std::map<int, int> repeats;

  void Hold(const tWindowHandle& made) {
    window = made;
    if (!made) return;
    selectable = made->IsSelectable();
    configurable = made->IsConfigurable();
    opaque = made->IsOpaque();
  }
  void Send(int code) const {
    if (window) window->SendCode(code);
  }
  /** 0 when the key does not repeat. */
  int RepeatOf(int deviceKey) const {
    const auto entry = repeats.find(deviceKey);
    return entry == repeats.end() ? 0 : entry->second;
  }
};
