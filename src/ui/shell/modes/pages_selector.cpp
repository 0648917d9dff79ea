#include "ui/shell/modes/pages_selector.h"

#include <algorithm>

#include "core/text/translate.h"
#include "graphics/callout.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/control_look.h"
#include "ui/toolkit/popup_look.h"
#include "ui/toolkit/window_manager.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kFont = 12;
constexpr int kScreenWidth = 800;
constexpr int kTop = 119;
constexpr int kTabHeight = 41;
constexpr int kListTop = 36;  // below the window's top: the tabs stand on the list
constexpr int kHeightWithoutRows = 46;
constexpr int kHintDistance = 40;

/** The next shown entry in a direction, going round; the one itself when there is no other. */
template <class T>
const T* Next(const std::vector<T>& entries, const T* from, int by) {
  const int count = static_cast<int>(entries.size());
  if (!from) return nullptr;
  const int start = static_cast<int>(from - entries.data());
  for (int step = 1; step <= count; ++step) {
    const T& next = entries[static_cast<std::size_t>((start + by * step + count * count) % count)];
    if (next.IsShown()) return &next;
  }
  return nullptr;
}

}  // namespace

tPagesSelector::tPagesSelector(const tWindowOrder& order) : tWindow(order, tSize{}) {
  tWindowManager::SetResizing(false);
  hasTitleBar = false;
}

const tModeEntry* tPagesSelector::Mode() const {
  const auto& modes = ModeServer().Modes();
  const auto found = std::ranges::find(modes, mode, &tModeEntry::mode);
  if (found != modes.end()) return &*found;
  return modes.empty() ? nullptr : &modes.front();
}

const tGroupEntry* tPagesSelector::Group() const {
  const tModeEntry* owner = Mode();
  return owner ? owner->GroupOrFirst(group) : nullptr;
}

void tPagesSelector::Open() {
  const tDataStorageProxy store;
  mode = store->GetCurrentMode();
  group = store->GetModeCurrentGroup(mode);
  Resize();
}

void tPagesSelector::Resize() {
  const int width = ModeServer().SelectorWidth();
  const int height = (Mode() ? Mode()->ListHeight() : 0) + kHeightWithoutRows;
  SetPlace(tRect::At({(kScreenWidth - width) / 2, kTop}, {width, height}));
}

// ---- the keys

void tPagesSelector::StepMode(int by) {
  const tModeEntry* next = Next(ModeServer().Modes(), Mode(), by);
  if (!next) return Beep();
  mode = next->mode;
  group = tDataStorageProxy()->GetModeCurrentGroup(mode);
  Resize();
  ShowPages();
}

void tPagesSelector::StepGroup(int by) {
  const tModeEntry* owner = Mode();
  const tGroupEntry* next =
      owner && owner->groups.size() > 1 ? Next(owner->groups, Group(), by) : nullptr;
  if (!next) return Beep();
  group = next->group;
  ShowPages();
}

void tPagesSelector::ShowPages() const {
  if (Group()) tGroupManagerProxy().SelectModeGroup(Mode()->mode, Group()->group);
}

void tPagesSelector::OnUp(bool pressed) {
  if (pressed) StepGroup(-1);
}
void tPagesSelector::OnDown(bool pressed) {
  if (pressed) StepGroup(1);
}
void tPagesSelector::OnLeft(bool pressed) {
  if (pressed) StepMode(-1);
}
void tPagesSelector::OnRight(bool pressed) {
  if (pressed) StepMode(1);
}

void tPagesSelector::OnEnt(bool pressed) {
  if (!pressed) Close();
}
void tPagesSelector::OnExit(bool pressed) {
  if (!pressed) Close();
}

void tPagesSelector::OnPages(bool pressed) {
  if (pressed) return;
  if (ShownGroup().selectablePages < 2) return Beep();
  Close();
  tGroupManagerProxy().SelectNextWindow();
}

void tPagesSelector::OnZoomIn(bool pressed) { Unlock(kZoomInKey, pressed); }
void tPagesSelector::OnZoomOut(bool pressed) { Unlock(kZoomOutKey, pressed); }
void tPagesSelector::OnWpt(bool pressed) { Unlock(kWptKey, pressed); }

void tPagesSelector::Unlock(int key, bool pressed) {
  if (!pressed) return;
  BeepOnce();
  if (!unlock.IsCompletedBy(key)) return;
  Close();
  Shell().OpenWindow(kSonarDebugDialog);
}

// ---- the picture

void tPagesSelector::Draw() {
  Canvas().SelectFont(kFont);
  const tModeEntry* chosen = Mode();
  if (!chosen) return;
  const tRect tab = ModeServer().Modes().size() > 1 ? DrawTabs() : tRect{};
  if (chosen->groups.size() > 1) {
    DrawGroups();
    const int edge = Place().top + kListTop;
    if (!tab.IsEmpty()) Canvas().DrawBox(tab.left + 1, edge, tab.right - 1, edge + 1, kBoxFilled);
  }
  if (ShownGroup().selectablePages < 2) return;
  DrawTextCalloutAt(tRef<tCanvas>(&Canvas()),
                    Tr("Press the PAGES key again to change the active window."), kScreenWidth / 2,
                    Place().bottom + kHintDistance);
}

tRect tPagesSelector::DrawTabs() {
  const tFocus focus = IsInFront() ? tFocus::Front : tFocus::Behind;
  tRect chosen{};
  int x = Place().left;
  for (const tModeEntry& tab : ModeServer().Modes()) {
    if (!tab.IsShown()) continue;
    const tRect place = tRect::At({x, Place().top}, {tab.width, kTabHeight});
    const bool isChosen = &tab == Mode();
    if (isChosen) chosen = place;
    DrawPopupGround(Canvas(), place);
    const tFocus state = isChosen ? focus : tFocus::None;
    DrawRowGround(Canvas(), place.Shrunk(5), state);
    Canvas().DrawText(x + 11, Place().top + 11, tab.entry.name,
                      kTextRowTop | TextFlagsOnPopup(state));
    x += tab.width;
  }
  return chosen;
}

void tPagesSelector::DrawGroups() {
  const tFocus focus = IsInFront() ? tFocus::Front : tFocus::Behind;
  const tRect& window = Place();
  const tRect list{window.left, window.top + kListTop, window.right, window.bottom};
  DrawPopupGround(Canvas(), list);
  DrawPopupShadow(Canvas(), list);
  int top = window.top + kTabHeight;
  for (const tGroupEntry& row : Mode()->groups) {
    if (!row.IsShown()) continue;
    const tFocus state = &row == Group() ? focus : tFocus::None;
    DrawRowGround(Canvas(),
                  {window.left + 5, top, window.right - 5, top + tModeServer::kRowHeight - 1},
                  state);
    Canvas().DrawText(window.left + 12, top + 3, row.entry.name,
                      kTextRowTop | TextFlagsOnPopup(state));
    top += tModeServer::kRowHeight;
  }
}
