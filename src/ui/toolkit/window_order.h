#pragma once

#include "core/text/language.h"
#include "graphics/canvas.h"
#include "userdata/window_key.h"

struct tDeviceDataIdent;
class tWindow;

/** What somebody wants a window for. The shell fills it for each place of a page group and each
 *  popup; menus do for their rows. */
struct tWindowOrder {
  tWindowKey key;
  /** Where a page belongs. Dialogs choose their own place. */
  tRect place{0, 0, 799, 599};
  tRef<tCanvas> canvas;
  /** What the window shows or edits; null for the usual. Only valid during the call. */
  const tDeviceDataIdent* data = nullptr;
  tLanguage language = gLanguage;
  /** The window that will hold the new one inside itself; null for one of its own. */
  tRef<tWindow> container;
};
