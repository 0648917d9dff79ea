#pragma once

#include <any>

#include "graphics/canvas.h"
#include "userdata/data_ident.h"
#include "userdata/window_key.h"

class tWindow;

/** What somebody wants a window for. The shell fills it for each place of a page group and each
 *  popup; menus do for their rows. */
struct tWindowOrder {
  tWindowKey key = {};
  /** Where a page belongs. Dialogs choose their own place. */
  tRect place = {0, 0, 799, 599};
  tRef<tCanvas> canvas = {};
  /** What the window shows or edits. */
  tDeviceDataIdent data = {};
  /** The window that will hold the new one inside itself; null for one of its own. */
  tRef<tWindow> container{};
  /** What a dialog is about, when another window opens it by its key. */
  std::any subject = {};
};
