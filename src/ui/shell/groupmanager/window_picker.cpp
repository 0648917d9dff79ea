#include "ui/shell/groupmanager/window_picker.h"

#include <algorithm>
#include <cstdlib>

#include "ui/shell/groupmanager/group_manager.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kBlinkMs = 500;

}  // namespace

bool tWindowPicker::HasKeys() const {
  // Steering goes on when the user has picked.
  return on && std::ranges::all_of(shell.popups, [](const tWindowRecord& popup) {
           return popup.key.kind == kSteeringWindow;
         });
}

bool tWindowPicker::MayBePicked(const tWindowRecord& page) const {
  return forData ? page.configurable : page.selectable;
}

void tWindowPicker::PickPage() {
  forData = false;
  Begin();
}

void tWindowPicker::PickDataPage(tScreenPoint from) {
  forData = true;
  selectedBefore = shell.pages.Selected();
  int start = tPageGroup::kNone;
  for (int i = shell.pages.Count(); i-- > 0;) {
    const tRect& place = shell.pages[i].place;
    const bool isThere = place.left == from.x && place.top == from.y;
    if (isThere && MayBePicked(shell.pages[i])) start = i;
  }
  shell.pages.Select(start);
  Begin();
}

void tWindowPicker::Begin() {
  shell.CloseDialogs();
  int candidates = 0;
  for (int i = 0; i < shell.pages.Count(); ++i) {
    if (!MayBePicked(shell.pages[i])) continue;
    ++candidates;
    if (shell.pages.Selected() == tPageGroup::kNone) shell.pages.Select(i);
  }
  on = candidates > 1;
  if (on) {
    blink = true;
    shell.timers.Start(tShellTimer::PickBlink, kBlinkMs);
  } else if (candidates == 1) {
    Accept();
  } else {
    System().Beep();
    if (forData) shell.pages.Select(selectedBefore);
  }
  shell.RequestRedraw(tRedraw::Now);
}

void tWindowPicker::OnKey(int code) {
  switch (code) {
    case kUpKey:
      return Move(0, -1);
    case kDownKey:
      return Move(0, 1);
    case kLeftKey:
      return Move(-1, 0);
    case kRightKey:
      return Move(1, 0);
    case KeyUp(kEntKey):
      return Accept();
    case KeyUp(kExitKey):
    case KeyUp(kPagesKey):
      return GiveUp();
    case kWptKey:
    case kMenuKey:
    case kZoomInKey:
    case kZoomOutKey:
      System().Beep();
  }
}

void tWindowPicker::Move(int dx, int dy) {
  const tRect from = shell.pages.InFront()->place;
  int best = shell.pages.Selected();
  int shortest = std::abs(dx) * 800 + std::abs(dy) * 600;
  for (int i = 0; i < shell.pages.Count(); ++i) {
    const tRect& place = shell.pages[i].place;
    // Only pages of the same row or column.
    const bool inLine = dx != 0 ? place.top == from.top : place.left == from.left;
    const int way = (place.left - from.left) * dx + (place.top - from.top) * dy;
    if (!MayBePicked(shell.pages[i]) || !inLine || way <= 0 || way >= shortest) continue;
    best = i;
    shortest = way;
  }
  if (best == shell.pages.Selected()) System().Beep();
  shell.pages.Select(best);
  if (!forData) shell.Refresh();
  shell.RequestRedraw(tRedraw::Now);
}

void tWindowPicker::Accept() {
  End();
  if (forData) shell.OpenWindow(kDataViewerDialog);
}

void tWindowPicker::GiveUp() {
  if (!forData) return End();
  shell.pages.Select(selectedBefore);
  End();
  shell.SelectModeGroup(shell.pages.Mode(), shell.pages.Group());
}

void tWindowPicker::End() {
  on = false;
  shell.timers.Cancel(tShellTimer::PickBlink);
  shell.pages.StoreSelected();
  shell.RequestRedraw(tRedraw::Now);
}

void tWindowPicker::OnBlink() {
  if (!on) return;
  blink = !blink;
  shell.timers.Start(tShellTimer::PickBlink, kBlinkMs);
  shell.RequestRedraw(tRedraw::Now);
}
