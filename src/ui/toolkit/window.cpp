#include "ui/toolkit/window.h"

#include <algorithm>
#include <mutex>
#include <new>

#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_calculation.h"

namespace {

constexpr tSize kScreen{800, 600};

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

}  // namespace

tWindow::tWindow(const tRef<tWindow>& parent, const tRef<tCanvas>& canvas, const tWindowKey& key,
                 const tRect& place)
    : parent(parent),
      lock(parent ? parent->lock : NewLock()),
      canvas(canvas   ? canvas
             : parent ? parent->canvas
                      : NewCanvas()),
      key(key),
      place(place) {}

tWindow::tWindow(const tWindowOrder& order) : tWindow(order, order.place) {}

tWindow::tWindow(const tWindowOrder& order, tSize size) : tWindow(order, Centred(size)) {}

tWindow::tWindow(const tWindowOrder& order, const tRect& place)
    : tWindow(order.container, order.canvas, order.key, place) {}

tWindow::tWindow(const tRef<tWindow>& parent, const tWindowKey& key, tSize size)
    : tWindow(parent, key, Centred(size)) {}

tWindow::tWindow(const tRef<tWindow>& parent, const tWindowKey& key, const tRect& place)
    : tWindow(parent, nullptr, key, place) {}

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
  if (givenUp) return HandleAsBlank(code);
  if (ended) return;
  try {
    HandleKey(code);
  } catch (const std::bad_alloc&) {
    GiveUp();
  }
}

bool tWindow::DeliverEvent(int event) {
  const tRef<tWindow> self(this);
  std::lock_guard guard(*lock);
  const bool wanted =
      event == kTimerEvent || std::find(events.begin(), events.end(), event) != events.end();
  if (ended || !wanted) return false;
  try {
    OnTimer(event);
  } catch (const std::bad_alloc&) {
    GiveUp();
  }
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
  if (opened) OnHide();
}

void tWindow::HandleKey(int code) {
  if (code >= kUpKey && code <= kLastKey) return OnKeyCode(code);
  if (code >= kShowBehind && code <= kCovered) return ShowAs(code);
  switch (code) {
    case kOpenWindow:
      return Build();
    case kBuildPageMenu:
      BuildPageMenu();
      if (Shell().IsSplitPage(*this))
        Shell().AddPageMenuItem({kMenuItemWindow, kResizeWindowItem}, 210);
      return;
    case kDataChanged:
      return Refresh();
    case kUnitGoesOff:
      GiveUpEdit();
      return KeepEntries();
  }
}

void tWindow::Build() {
  if (built) return Refresh();
  built = true;
  BuildControls();
  opened = true;
  Open();
  if (!embedded) RegisterKeyRepeat();
  if (!events.empty() && !ended) {
    listening = true;
    System().AddEventListener(*this);
  }
  Refresh();
  SettleFocus();
}

void tWindow::GiveUp() {
  tWindow::OnLastHandle();
  givenUp = true;
  built = false;
  if (!opened) seats.clear();  // asking the shell takes memory, too
  Discard();
}

/** No slot of the screen runs any more, but the user must be able to get away. */
void tWindow::HandleAsBlank(int code) {
  if (code >= kShowBehind && code < kCovered) {
    canvas->SetClipRect(place);
    tWindow::Paint();
  } else if (code == KeyUp(kPagesKey)) {
    tWindow::OnPages(false);
  } else if (code == KeyUp(kExitKey)) {
    Shell().ClosePopup(*this);
  }
}

void tWindow::Refresh() { OnDataChanged(); }

// ---- what goes out

void tWindow::Close() {
  if (IsClosing()) return;
  if (embedded) return parent->Close();
  if (tWindow* faulty = TurnToFaulty()) {
    return AskToCorrect(
        *faulty, faulty->Complaint(), [faulty] { faulty->Discard(); }, faulty->exitDiscards);
  }
  Shell().ClosePopup(*this);
  KeepEntries();
}

void tWindow::Discard() {
  if (closing) return;
  closing = true;
  embedded ? parent->Close() : Shell().ClosePopup(*this);
}

tWindow* tWindow::TurnToFaulty() {
  return !opened || IsClosing() || Complaint().IsEmpty() ? nullptr : this;
}

/** What was not accepted yet may be half a number. */
void tWindow::GiveUpEdit() {
  for (const auto& page : Pages()) page->GiveUpEdit();
  if (IsEditing() && !Control(focus).IsLive()) tWindow::OnExit(false);
}

/** As far as they will do: while the unit goes off, nobody can be asked. */
void tWindow::KeepEntries() {
  for (const auto& page : Pages()) page->KeepEntries();
  const bool count = opened && !IsClosing() && Complaint().IsEmpty();
  closing = true;
  if (count) TakeEntries();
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
