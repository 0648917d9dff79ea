#include "userdata/icon_list.h"

#include <mutex>

#include "userdata/stored_objects.h"

namespace {
/** Icons have numbers that only grow, so that the flash keeps their order: more than an id holds.
 */
tObjectKey KeyOf(int number) { return {tDSType::Icon, 0, number}; }
}  // namespace

int tIconList::GetIconCount() const {
  std::lock_guard lock(objects.mutex);
  return static_cast<int>(icons.size());
}

std::optional<tUserIcon> tIconList::GetIcon(int position) const {
  std::lock_guard lock(objects.mutex);
  if (position < 0 || position >= GetIconCount()) return std::nullopt;
  return icons[position].icon;
}

tStoreResult tIconList::AddIcon(const tUserIcon& icon, int& position) {
  std::lock_guard lock(objects.mutex);
  position = GetIconCount();
  const int number = icons.empty() ? 0 : icons.back().number + 1;
  if (position >= kLimit || !objects.PutRecord(KeyOf(number), icon)) {
    position = kNoItem;
    return objects.Refusal();
  }
  icons.push_back({number, icon});
  return kStored;
}

void tIconList::DeleteIcon(int position) {
  std::lock_guard lock(objects.mutex);
  if (position < 0 || position >= GetIconCount()) return;
  objects.Remove(KeyOf(icons[position].number));
  icons.erase(icons.begin() + position);
}

void tIconList::DeleteAllIcons() {
  std::lock_guard lock(objects.mutex);
  icons.clear();
  objects.RemoveAll(tDSType::Icon);
}

void tIconList::LoadIcon(int number, tMemoryStream& body) {
  tUserIcon icon;
  ReadFields(body, icon);
  icons.push_back({number, icon});
}

void tIconList::ForgetIcons() { icons.clear(); }
