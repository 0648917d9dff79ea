#include "userdata/page_layouts.h"

#include <algorithm>
#include <mutex>

#include "userdata/stored_objects.h"

namespace {

tObjectKey KeyOf(int mode) { return {tDSType::PageMode, static_cast<std::int16_t>(mode)}; }
tObjectKey KeyOf(int mode, int group) {
  return {tDSType::PageGroup, static_cast<std::int16_t>(mode), group};
}
constexpr tObjectKey kSelections{tDSType::Selections};

/** The mode or group of that number; null when there is none. */
auto* FindNumber(auto& list, int number) {
  const auto found = std::ranges::find_if(list, [&](auto& item) { return item.number == number; });
  return found == list.end() ? nullptr : &*found;
}

int NumberAt(const auto& list, int position) {
  const bool exists = position >= 0 && position < static_cast<int>(list.size());
  return exists ? list[position].number : kNoItem;
}

/** Moves the item behind the others that have been moved so far. */
void MoveTo(auto& list, int position, int number) {
  const auto item = std::find_if(list.begin() + position, list.end(),
                                 [&](auto& other) { return other.number == number; });
  if (item != list.end()) std::rotate(list.begin() + position, item, item + 1);
}

}  // namespace

void tPageLayouts::tGroup::Fields(auto& record) {
  auto count = static_cast<std::uint8_t>(windows.size());
  record.Part(entry).UInt8(count);
  windows.resize(std::min<int>(count, kWindowLimit));
  for (tGroupWindow& window : windows) record.Part(window);
}

tPageLayouts::tMode* tPageLayouts::Find(int mode) const {
  return FindNumber(const_cast<std::vector<tMode>&>(modes), mode);
}

tPageLayouts::tGroup* tPageLayouts::Find(int mode, int group) const {
  tMode* owner = Find(mode);
  return owner ? FindNumber(owner->groups, group) : nullptr;
}

tPageLayouts::tMode& tPageLayouts::Mode(int mode) {
  if (tMode* known = Find(mode)) return *known;
  selectionsChanged = true;
  return modes.emplace_back(tMode{.number = mode});
}

tPageLayouts::tGroup& tPageLayouts::Group(int mode, int group) {
  if (tGroup* known = Find(mode, group)) return *known;
  selectionsChanged = true;
  return Mode(mode).groups.emplace_back(tGroup{.number = group});
}

int tPageLayouts::GetModeCount() const {
  std::lock_guard lock(objects.mutex);
  return static_cast<int>(modes.size());
}

int tPageLayouts::GetModeAt(int position) const {
  std::lock_guard lock(objects.mutex);
  return NumberAt(modes, position);
}

std::optional<tPageEntry> tPageLayouts::GetMode(int mode) const {
  std::lock_guard lock(objects.mutex);
  const tMode* found = Find(mode);
  return found ? std::optional(found->entry) : std::nullopt;
}

void tPageLayouts::SetMode(int mode, const tPageEntry& entry) {
  std::lock_guard lock(objects.mutex);
  tMode& changed = Mode(mode);
  changed.entry = entry;
  changed.changed = true;
}

void tPageLayouts::DeleteMode(int mode) {
  std::lock_guard lock(objects.mutex);
  std::erase_if(modes, [&](const tMode& other) { return other.number == mode; });
  objects.Remove(KeyOf(mode));
  objects.RemoveItem(tDSType::PageGroup, mode);
  selectionsChanged = true;
}

int tPageLayouts::GetGroupCount(int mode) const {
  std::lock_guard lock(objects.mutex);
  const tMode* owner = Find(mode);
  return owner ? static_cast<int>(owner->groups.size()) : 0;
}

int tPageLayouts::GetGroupAt(int mode, int position) const {
  std::lock_guard lock(objects.mutex);
  const tMode* owner = Find(mode);
  return owner ? NumberAt(owner->groups, position) : kNoItem;
}

std::optional<tPageEntry> tPageLayouts::GetGroup(int mode, int group) const {
  std::lock_guard lock(objects.mutex);
  const tGroup* found = Find(mode, group);
  return found ? std::optional(found->entry) : std::nullopt;
}

void tPageLayouts::SetGroup(int mode, int group, const tPageEntry& entry) {
  std::lock_guard lock(objects.mutex);
  tGroup& changed = Group(mode, group);
  changed.entry = entry;
  changed.changed = true;
}

void tPageLayouts::DeleteGroup(int mode, int group) {
  std::lock_guard lock(objects.mutex);
  tMode* owner = Find(mode);
  if (!owner) return;
  std::erase_if(owner->groups, [&](const tGroup& other) { return other.number == group; });
  objects.Remove(KeyOf(mode, group));
  selectionsChanged = true;
}

tStoreResult tPageLayouts::SaveGroup(int mode, int group) {
  std::lock_guard lock(objects.mutex);
  tGroup* found = Find(mode, group);
  if (!found) return kRefused;
  return Save(mode, *found) ? kStored : objects.Refusal();
}

int tPageLayouts::GetGroupWindowCount(int mode, int group) const {
  std::lock_guard lock(objects.mutex);
  const tGroup* found = Find(mode, group);
  return found ? static_cast<int>(found->windows.size()) : 0;
}

std::optional<tGroupWindow> tPageLayouts::GetGroupWindow(int mode, int group, int index) const {
  std::lock_guard lock(objects.mutex);
  if (index < 0 || index >= GetGroupWindowCount(mode, group)) return std::nullopt;
  return Find(mode, group)->windows[index];
}

tStoreResult tPageLayouts::AddGroupWindow(int mode, int group, const tGroupWindow& window) {
  std::lock_guard lock(objects.mutex);
  if (GetGroupWindowCount(mode, group) >= kWindowLimit) return kRefused;
  tGroup& changed = Group(mode, group);
  changed.windows.push_back(window);
  changed.changed = true;
  return kStored;
}

void tPageLayouts::DeleteGroupWindow(int mode, int group, int index) {
  std::lock_guard lock(objects.mutex);
  if (index < 0 || index >= GetGroupWindowCount(mode, group)) return;
  tGroup& changed = Group(mode, group);
  changed.windows.erase(changed.windows.begin() + index);
  changed.changed = true;
}

int tPageLayouts::GetCurrentMode() const {
  std::lock_guard lock(objects.mutex);
  return currentMode;
}

void tPageLayouts::SetCurrentMode(int mode) {
  std::lock_guard lock(objects.mutex);
  currentMode = mode;
  selectionsChanged = true;
}

int tPageLayouts::GetModeCurrentGroup(int mode) const {
  std::lock_guard lock(objects.mutex);
  const tMode* found = Find(mode);
  return found ? found->currentGroup : 0;
}

void tPageLayouts::SetModeCurrentGroup(int mode, int group) {
  std::lock_guard lock(objects.mutex);
  if (tMode* found = Find(mode)) found->currentGroup = group;
  selectionsChanged = true;
}

int tPageLayouts::GetGroupCurrentWindow(int mode, int group) const {
  std::lock_guard lock(objects.mutex);
  const tGroup* found = Find(mode, group);
  return found ? found->currentWindow : kNoItem;
}

void tPageLayouts::SetGroupCurrentWindow(int mode, int group, int index) {
  std::lock_guard lock(objects.mutex);
  if (tGroup* found = Find(mode, group)) found->currentWindow = index;
  selectionsChanged = true;
}

void tPageLayouts::LoadMode(int mode, tMemoryStream& body) {
  tMode& loaded = Mode(mode);
  ReadFields(body, loaded.entry);
  loaded.changed = false;
}

void tPageLayouts::LoadGroup(int mode, int group, tMemoryStream& body) {
  tGroup& loaded = Group(mode, group);
  ReadFields(body, loaded);
  loaded.changed = false;
}

bool tPageLayouts::Save(int mode, tGroup& group) {
  if (!objects.PutRecord(KeyOf(mode, group.number), group)) return false;
  group.changed = false;
  return true;
}

bool tPageLayouts::SavePages() {
  bool saved = true;
  for (tMode& mode : modes) {
    if (mode.changed) mode.changed = !objects.PutRecord(KeyOf(mode.number), mode.entry);
    saved = saved && !mode.changed;
    for (tGroup& group : mode.groups) {
      if (group.changed) saved = Save(mode.number, group) && saved;
    }
  }
  return SaveSelections() && saved;
}

bool tPageLayouts::SaveSelections() {
  if (!selectionsChanged) return true;
  tMemoryStream body;
  body.WriteInt16(currentMode).WriteInt16(modes.size());
  for (const tMode& mode : modes) {
    body.WriteInt16(mode.number).WriteInt16(mode.currentGroup).WriteInt16(mode.groups.size());
    for (const tGroup& group : mode.groups) {
      body.WriteInt16(group.number).WriteInt16(group.currentWindow);
    }
  }
  if (!objects.Put(kSelections, body.Bytes())) return false;
  selectionsChanged = false;
  return true;
}

void tPageLayouts::LoadSelections(tMemoryStream& body) {
  int modeCount = 0;
  body.ReadInt16(currentMode).ReadInt16(modeCount);
  for (int i = 0; i < modeCount && !body.Underflow(); ++i) {
    int number = kNoItem, currentGroup = 0, groupCount = 0;
    body.ReadInt16(number).ReadInt16(currentGroup).ReadInt16(groupCount);
    MoveTo(modes, std::min<int>(i, modes.size()), number);
    tMode* mode = Find(number);
    if (mode) mode->currentGroup = currentGroup;
    for (int j = 0; j < groupCount && !body.Underflow(); ++j) {
      int groupNumber = kNoItem, currentWindow = kNoItem;
      body.ReadInt16(groupNumber).ReadInt16(currentWindow);
      if (!mode) continue;
      MoveTo(mode->groups, std::min<int>(j, mode->groups.size()), groupNumber);
      if (tGroup* group = Find(number, groupNumber)) group->currentWindow = currentWindow;
    }
  }
}

void tPageLayouts::ForgetPages() {
  modes.clear();
  currentMode = 0;
  selectionsChanged = false;
}
