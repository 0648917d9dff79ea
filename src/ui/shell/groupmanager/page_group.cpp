#include "ui/shell/groupmanager/page_group.h"

#include <algorithm>
#include <utility>

#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"

namespace {

tWindowRecord MakePage(const tGroupWindow& stored, const tRef<tCanvas>& canvas) {
  tWindowRecord page;
  page.key = stored.key;
  page.place = tRect::At(stored.position, {stored.size.x, stored.size.y});
  tWindowOrder order;
  order.key = stored.key;
  order.place = page.place;
  order.canvas = canvas;
  order.data = stored.item;
  page.Hold(MakeWindow(order));
  if (!page.window) {
    // A page that cannot be made leaves an empty place, not a hole with old pixels.
    order.key = {};
    page.Hold(MakeWindow(order));
    page.selectable = false;
  }
  return page;
}

}  // namespace

bool tPageGroup::Show(int newMode, int newGroup, const tRef<tCanvas>& canvas) {
  const tDataStorageProxy store;
  const int count = store->GetGroupWindowCount(newMode, newGroup);
  if (count == 0) return false;
  mode = newMode;
  group = newGroup;
  store->SetCurrentMode(mode);
  store->SetModeCurrentGroup(mode, group);

  // The old pages go first: the new ones may be the same and want the same things.
  std::exchange(pages, {}).clear();
  for (int i = 0; i < count; ++i) {
    if (const auto stored = store->GetGroupWindow(mode, group, i)) {
      pages.push_back(MakePage(*stored, canvas));
    }
  }

  selected = store->GetGroupCurrentWindow(mode, group);
  if (selected < 0 || selected >= Count() || !pages[selected].selectable) {
    selected = FirstSelectable();
    if (selected != kNone) StoreSelected();
  }
  return true;
}

int tPageGroup::CountSelectable() const {
  return static_cast<int>(std::ranges::count(pages, true, &tWindowRecord::selectable));
}

int tPageGroup::CountConfigurable() const {
  return static_cast<int>(std::ranges::count(pages, true, &tWindowRecord::configurable));
}

void tPageGroup::StoreSelected() const {
  tDataStorageProxy()->SetGroupCurrentWindow(mode, group, selected);
}

int tPageGroup::FirstSelectable() const {
  const auto first = std::ranges::find(pages, true, &tWindowRecord::selectable);
  return first == pages.end() ? kNone : static_cast<int>(first - pages.begin());
}

int tPageGroup::NextSelectable() const {
  for (int step = 1; step <= Count(); ++step) {
    const int i = (selected + step) % Count();
    if (pages[i].selectable) return i;
  }
  return kNone;
}

tWindowRecord* tPageGroup::InFront() {
  if (pages.empty()) return nullptr;
  return &pages[selected == kNone ? 0 : selected];
}

tWindowRecord* tPageGroup::Find(const tWindowKey& key) {
  const auto found = std::ranges::find(pages, key, &tWindowRecord::key);
  return found == pages.end() ? nullptr : &*found;
}

tWindowRecord* tPageGroup::Find(const tWindow& window) {
  const auto found = std::ranges::find_if(
      pages, [&](const tWindowRecord& page) { return page.window.Get() == &window; });
  return found == pages.end() ? nullptr : &*found;
}
