#pragma once

#include "core/geo/screen_point.h"
#include "core/text/string.h"
#include "userdata/data_ident.h"
#include "userdata/window_key.h"

/** How a page mode, or a group of pages within one, is offered to the user. */
struct tPageEntry {
  static constexpr int kNotOffered = -1;

  tString name;
  int order = kNotOffered;  // small comes first
  bool hidden = false;
  bool disabled = false;

  bool operator==(const tPageEntry&) const = default;

  void Fields(auto& record) { record.Text(name).Int16(order).Bool(hidden, disabled); }
};

/** One window in a group: which, where, and what it shows. A menu is a group too, of menu items. */
struct tGroupWindow {
  tWindowKey key;
  tScreenPoint position;
  tScreenPoint size;  // width and height
  tDeviceDataIdent item;

  bool operator==(const tGroupWindow&) const = default;

  void Fields(auto& record) {
    record.Int32(key.kind, key.id).Int16(position.x, position.y, size.x, size.y).Part(item);
  }
};
