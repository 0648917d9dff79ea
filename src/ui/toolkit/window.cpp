#include "ui/toolkit/window.h"

#include <algorithm>
#include <mutex>

#include "host/device_key.h"
#include "ui/toolkit/message_box.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_calculation.h"
#include "ui/toolkit/window_manager.h"

namespace {

constexpr tSize kScreen{800, 600};
constexpr int kArrowRepeatMs = 200;
constexpr int kSplitStep = 5;

constexpr tWindowKey kPagesSelector{kDialogWindow, 1};
constexpr tWindowKey kPlacePicker{kDialogWindow, 2036};
constexpr tWindowKey kResizeItem{kMenuItemWindow, 12};

tRect Centred(tSize size) {
  return tRect::At({(kScreen.width - size.width) / 2, (kScreen.height - size.height) / 2}, size);
}

// What a window gets when the heap is full: it can close, and that frees memory.
tMutex gSpareLock(tLockRank::Window);
tCanvas gNoCanvas;

tRef<tMutex> NewLock() {
  const auto lock = MakeRef<tMutex>(tLockRank::Window);
  return lock ? lock : tRef<tMutex>(&gSpareLock);
}
tRef<tCanvas> NewCanvas() {
  const auto canvas = MakeRef<tCanvas>();
  return canvas ? canvas : tRef<tCanvas>(&gNoCanvas);
}

using tKeySlot = void (tWindow::*)(bool pressed);
/** In the order of the key codes. */
constexpr tKeySlot kKeySlots[] = {
    &tWindow::OnUp,    &tWindow::OnDown,  &tWindow::OnLeft,   &tWindow::OnRight,
    &tWindow::OnEnt,   &tWindow::OnExit,  &tWindow::OnWpt,    &tWindow::OnPages,
    &tWindow::OnMenu,  &tWindow::OnKey19, &tWindow::OnZoomIn, &tWindow::OnZoomOut,
    &tWindow::OnKey25, &tWindow::OnPwr,
};
constexpr int kSlottedKeys = static_cast<int>(std::size(kKeySlots));

}  // namespace

tWindow::tWindow(const tRef<tWindow>& parent, const tRef<tCanvas>& canvas, tLanguage language,
                 const tWindowKey& key, const tRect& place)
    : parent(parent),
      lock(parent ? parent->lock : NewLock()),
      canvas(canvas   ? canvas
             : parent ? parent->canvas
                      : NewCanvas()),
      language(language),
      key(key),
      place(place) {}

tWindow::tWindow(const tWindowOrder& order) : tWindow(order, order.place) {}

tWindow::tWindow(const tWindowOrder& order, tSize size) : tWindow(order, Centred(size)) {}

tWindow::tWindow(const tWindowOrder& order, const tRect& place)
    : tWindow(order.container, order.canvas, order.language, order.key, place) {}

tWindow::tWindow(const tRef<tWindow>& parent, const tWindowKey& key, tSize size)
    : tWindow(parent, key, Centred(size)) {}

tWindow::tWindow(const tRef<tWindow>& parent, const tWindowKey& key, const tRect& place)
    : tWindow(parent, nullptr, parent ? parent->language : tLanguage{gLanguage}, key, place) {}

tWindow::~tWindow() { StopListening(); }

void tWindow::StopListening() {
  if (!listening) return;
  listening = false;
  System().RemoveEventListener(*this);
}

// ---- what comes from outside

void tWindow::SendCode(int code) {
  const tRef<tWindow> self(this);  // outlives the lock
  std::lock_guard guard(*lock);
  if (!ended) HandleKey(code);
}

bool tWindow::DeliverEvent(int event) {
  const tRef<tWindow> self(this);
  std::lock_guard guard(*lock);
  const bool wanted =
      event == kTimerEvent || std::find(events.begin(), events.end(), event) != events.end();
  if (ended || !wanted) return false;
  OnTimer(event);
  return true;
}

void tWindow::OnLastHandle() {
  const tRef<tWindow> self(this);
  std::lock_guard guard(*lock);
  if (ended) return;
  ended = true;
  StopListening();
  if (!built) return;
  StartTimer(0);
  tWindowCalculation::Withdraw(*this);
  OnHide();
}

void tWindow::HandleKey(int code) {
  const int slot = (code - kUpKey) / 2;
  if (code >= kUpKey && slot < kSlottedKeys) {
    const bool pressed = code % 2 != 0;
    // The key that opened this window comes up in it.
    const bool leftOver = untouched && !pressed;
    untouched = false;
    if (!leftOver) (this->*kKeySlots[slot])(pressed);
    if (!pressed) Rearm();
    return;
  }
  if (code >= kShowBehind && code <= kCovered) {
    shownAs = code;
    if (hidden || code == kCovered || !built || place.IsEmpty()) return;
    canvas->SetClipRect(place);
    Draw();
    if (code == kShowPicked) {
      canvas->SetClipRect(place);
      canvas->DrawBox(place, kBoxFrameSelected);
      canvas->DrawBox(place.Shrunk(2), kBoxFrameSelected);
    }
    return;
  }
  switch (code) {
    case kOpenWindow:
      return Build();
    case kBuildPageMenu:
      BuildPageMenu();
      if (Shell().IsSplitPage(*this)) Shell().AddPageMenuItem(kResizeItem, 210);
      return;
    case kDataChanged:
      return OnDataChanged();
  }
}

void tWindow::Build() {
  if (built) return Refresh();
  built = true;
  BuildControls();
  FocusFirst();
  Open();
  if (!embedded) RegisterKeyRepeat();
  if (!events.empty() && !ended) {
    listening = true;
    System().AddEventListener(*this);
  }
  Refresh();
  // The arrows work a list at once.
  tControl* control = FindControl(focus);
  if (!CanFocus(focus)) FocusFirst();
  if (control && control->IsLive() && !embedded && CanFocus(focus)) control->BeginEdit();
}

void tWindow::Refresh() { OnDataChanged(); }

// ---- what goes out

void tWindow::Close() {
  if (closing) return;
  closing = true;
  if (embedded) return parent->Close();
  Shell().ClosePopup(*this);
}

void tWindow::CloseLocked() {
  const tRef<tWindow> self(this);
  std::lock_guard guard(*lock);
  Close();
}

void tWindow::CloseDialogChain() {
  for (tRef<tWindow> window(this); window && window->key.kind == kDialogWindow;) {
    const tRef<tWindow> next = window->parent;
    window->Close();
    window = next;
  }
  Shell().CloseAllMenus();
}

void tWindow::RequestRedraw() {
  if (embedded) return parent->RequestRedraw();
  Shell().RequestRedraw(*this, tRedraw::Now);
}

void tWindow::RequestFullRedraw() { Shell().RequestRedraw(tRedraw::Now); }

void tWindow::SetHidden(bool on) {
  hidden = on;
  RequestFullRedraw();
}

void tWindow::Beep() { Shell().Beep(); }

void tWindow::BeepOnce() {
  if (beeped) return;
  beeped = true;
  Beep();
}

void tWindow::StartTimer(int delayMs) { System().WakeWindow(*this, delayMs); }

void tWindow::Show(const tNotice& notice) { ShowNotice(tRef<tWindow>(this), notice); }

void tWindow::RegisterKeyRepeat() {
  for (const tDeviceKey arrow :
       {tDeviceKey::Up, tDeviceKey::Down, tDeviceKey::Left, tDeviceKey::Right}) {
    Shell().SetKeyRepeat(*this, static_cast<int>(arrow), kArrowRepeatMs);
  }
}

// ---- the keys

void tWindow::OnUp(bool pressed) { OnArrow(tKey::Up, pressed); }
void tWindow::OnDown(bool pressed) { OnArrow(tKey::Down, pressed); }
void tWindow::OnLeft(bool pressed) { OnArrow(tKey::Left, pressed); }
void tWindow::OnRight(bool pressed) { OnArrow(tKey::Right, pressed); }

void tWindow::OnArrow(tKey arrow, bool pressed) {
  if (tWindowManager::IsResizing() && Shell().IsSplitPage(*this)) {
    const int dx = arrow == tKey::Left ? -kSplitStep : arrow == tKey::Right ? kSplitStep : 0;
    const int dy = arrow == tKey::Up ? -kSplitStep : arrow == tKey::Down ? kSplitStep : 0;
    if (pressed && !Shell().MoveSplit(*this, dx, dy)) BeepOnce();
    return;
  }

  const bool repeated = pressed && arrowHeld;
  arrowHeld = pressed;
  const tRef<tControl> control(CanFocus(focus) ? FindControl(focus) : nullptr);
  if (control) {
    const tAnswer answer = control->OnKey(arrow, pressed);
    if (answer != tAnswer::NotMine) return OnAnswer(answer, focus, pressed);
  }
  if (!pressed) return;

  const int to = NextFocus(arrow);
  // A held arrow stops at the end of a list; the next press leaves it.
  const bool leavesEdit = control && control->IsEditing();
  if (leavesEdit && repeated) return BeepOnce();
  if (to == focus || to == kNoControl) {
    if (!embedded || !parent->OnPageLeft(arrow)) return BeepOnce();
    if (control) control->EndEdit();
    return;
  }
  SetFocus(to);
  if (ControlAt(to).IsLive()) ControlAt(to).BeginEdit();
  RequestRedraw();
}

void tWindow::OnEnt(bool pressed) {
  const tRef<tControl> control(CanFocus(focus) ? FindControl(focus) : nullptr);
  if (!control) {
    if (pressed && !seats.empty()) BeepOnce();
    return;
  }
  const bool wasEditing = control->IsEditing();
  OnAnswer(control->OnKey(tKey::Ent, pressed), focus, pressed);
  // A popup with nothing but a bar or a list has done its work.
  if (wasEditing && !control->IsEditing() && control->IsLive() && IsAlone(focus)) Close();
}

void tWindow::OnExit(bool pressed) {
  const tRef<tControl> control(FindControl(focus));
  if (control && control->IsEditing()) {
    const tAnswer answer = control->OnKey(tKey::Exit, pressed);
    if (answer != tAnswer::NotMine) return OnAnswer(answer, focus, pressed);
    if (!IsAlone(focus)) {
      if (pressed) return;
      control->EndEdit();
      return RequestRedraw();
    }
  }
  if (key.kind == kPageWindow && !embedded) {
    if (pressed) BeepOnce();
    return;
  }
  if (pressed) return;
  if (key.kind == kAlarmWindow) return System().AcknowledgeTopAlarm();
  Close();
}

void tWindow::OnPages(bool pressed) {
  if (key.kind != kPageWindow) {
    if (pressed) BeepOnce();
  } else if (!pressed) {
    Shell().OpenWindow(kPagesSelector);
  }
}

void tWindow::OnMenu(bool pressed) {
  if (key.kind != kPageWindow && key != kPagesSelector) {
    if (pressed) BeepOnce();
  } else if (!pressed) {
    if (key == kPagesSelector) Close();
    Shell().PushMenu(0);
  }
}

void tWindow::OnWpt(bool pressed) {
  if (key.kind != kPageWindow) {
    if (pressed) BeepOnce();
  } else if (!pressed) {
    Shell().OpenWindow(kPlacePicker);
  }
}

void tWindow::OnZoomIn(bool pressed) {
  if (pressed) BeepOnce();
}
void tWindow::OnZoomOut(bool pressed) {
  if (pressed) BeepOnce();
}
void tWindow::OnKey25(bool pressed) {
  if (pressed) BeepOnce();
}
void tWindow::OnKey19(bool pressed) {
  if (pressed) BeepOnce();
}

void tWindow::OnAnswer(tAnswer answer, int id, bool pressed) {
  switch (answer) {
    case tAnswer::NotMine:
      if (pressed) BeepOnce();
      return;
    case tAnswer::Taken:
      break;
    case tAnswer::Refused:
      return BeepOnce();
    case tAnswer::Changed:
      if (ControlAt(id).GetKind() == tControlKind::RadioButton) {
        OnRadioButton(id);
      } else {
        OnControlChanged(id);
      }
      break;
    case tAnswer::Accepted:
      OnControlChanged(id);
      OnControlActivated(id);
      break;
    case tAnswer::Activated:
      OnControlActivated(id);
      break;
    case tAnswer::Chosen:
      OnItemChosen(id);
      break;
  }
  RequestRedraw();
}
