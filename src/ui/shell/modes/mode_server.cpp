#include "ui/shell/modes/mode_server.h"

#include <algorithm>

#include "core/trace.h"
#include "graphics/graphics.h"
#include "kernel/server.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/page_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kFont = 12;
constexpr int kTabMargins = 22;
constexpr int kRowMargins = 24;
constexpr int kScreenWidth = 800;

/** The entry with this number, made at its place in the order when it is new. */
template <class T>
T& Entry(std::vector<T>& entries, int T::*number, int wanted, int order) {
  const auto known = std::ranges::find(entries, wanted, number);
  if (known != entries.end()) return *known;
  const auto place =
      std::ranges::find_if(entries, [&](const T& each) { return each.entry.order >= order; });
  T& fresh = *entries.insert(place, T());
  fresh.*number = wanted;
  return fresh;
}

bool IsTestPage(int mode, int group) {
  const tPages pages = PagesOf(mode, group);
  return pages == tPages::HardwareTest || pages == tPages::ScreenTest;
}

/** Pages that were disabled once are offered all the same. */
tPageEntry Offered(tPageEntry entry, const char* what) {
  if (!entry.disabled) return entry;
  DbgPrintf("%s %s is disabled", entry.name.ToUtf8().c_str(), what);
  entry.disabled = entry.hidden = false;
  return entry;
}

}  // namespace

const tGroupEntry* tModeEntry::GroupOrFirst(int group) const {
  auto found = std::ranges::find(groups, group, &tGroupEntry::group);
  if (found == groups.end() || !found->IsShown()) {
    found = std::ranges::find_if(groups, &tGroupEntry::IsShown);
  }
  return found == groups.end() ? nullptr : &*found;
}

int tModeEntry::ListHeight() const {
  return tModeServer::kRowHeight *
         static_cast<int>(std::ranges::count_if(groups, &tGroupEntry::IsShown));
}

int tModeEntry::ListWidth() const {
  int widest = 0;
  for (const tGroupEntry& each : groups) {
    if (each.IsShown()) widest = std::max(widest, each.width);
  }
  return widest;
}

void tModeServer::Load() {
  ClearModes();
  const bool inFactory = kTestsSetting.Load().on;
  const tDataStorageProxy store;
  for (int i = 0; i < store->GetModeCount(); ++i) {
    const int mode = store->GetModeAt(i);
    const auto entry = store->GetMode(mode);
    if (!entry || entry->order == tPageEntry::kNotOffered) continue;
    AddMode(mode, Offered(*entry, "Mode"));
    for (int k = 0; k < store->GetGroupCount(mode); ++k) {
      const int group = store->GetGroupAt(mode, k);
      auto offered = store->GetGroup(mode, group);
      if (!offered || offered->order == tPageEntry::kNotOffered) continue;
      if (IsTestPage(mode, group)) {
        offered->hidden = offered->disabled = !inFactory;
      } else {
        offered = Offered(*offered, "Group");
      }
      AddGroup(mode, group, *offered);
    }
  }
}

void tModeServer::AddMode(int mode, const tPageEntry& entry) {
  tModeEntry& place = Entry(modes, &tModeEntry::mode, mode, entry.order);
  place.entry = entry;
  place.width = tGraphics::GetTextExtent(kFont, entry.name).width + kTabMargins;
}

void tModeServer::AddGroup(int mode, int group, const tPageEntry& entry) {
  const auto owner = std::ranges::find(modes, mode, &tModeEntry::mode);
  if (owner == modes.end()) return;
  tGroupEntry& place = Entry(owner->groups, &tGroupEntry::group, group, entry.order);
  place.entry = entry;
  place.width = tGraphics::GetTextExtent(kFont, entry.name).width + kRowMargins;
}

int tModeServer::SelectorWidth() const {
  int tabs = 0, list = 0;
  for (const tModeEntry& mode : modes) {
    if (!mode.IsShown()) continue;
    tabs += mode.width;
    if (mode.groups.size() > 1) list = std::max(list, mode.ListWidth());
  }
  return std::min(std::max(tabs, list), kScreenWidth);
}

tModeServer& ModeServer() {
  static tModeServer server;
  return server;
}

void StartModeServer() { StartServerWithoutAddress(tComponent::ModeServer); }
