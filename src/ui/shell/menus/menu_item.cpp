#include "ui/shell/menus/menu_item.h"

#include <map>

namespace {

struct tKnownItem {
  const tMenuItem* item;
  bool (*applies)();
};

std::map<int, tKnownItem>& Items() {
  static std::map<int, tKnownItem> items;
  return items;
}

}  // namespace

void AddMenuItems(std::span<const tMenuItem> items, bool (*applies)()) {
  for (const tMenuItem& item : items) Items()[item.id] = {&item, applies};
}

const tMenuItem* FindMenuItem(int id) {
  const auto known = Items().find(id);
  if (known == Items().end()) return nullptr;
  const auto [item, applies] = known->second;
  const bool listed = (!applies || applies()) && (!item->isListed || item->isListed());
  return listed ? item : nullptr;
}
