#include "host/device_key.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_manager.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr int kArrowRepeatMs = 200;
constexpr int kSplitStep = 5;

using tKeySlot = void (tWindow::*)(bool pressed);
/** In the order of the key codes. */
constexpr tKeySlot kKeySlots[] = {
    &tWindow::OnUp,           &tWindow::OnDown,     &tWindow::OnLeft,   &tWindow::OnRight,
    &tWindow::OnEnt,          &tWindow::OnExit,     &tWindow::OnWpt,    &tWindow::OnPages,
    &tWindow::OnMenu,         &tWindow::OnSpareKey, &tWindow::OnZoomIn, &tWindow::OnZoomOut,
    &tWindow::OnBothZoomKeys, &tWindow::OnPwr,
};
constexpr int kSlottedKeys = static_cast<int>(std::size(kKeySlots));

}  // namespace

void tWindow::OnKeyCode(int code) {
  const int slot = (code - kUpKey) / 2;
  const bool pressed = code % 2 != 0;
  // The key that opened this window comes up in it.
  const bool leftOver = untouched && !pressed;
  // ENT and EXIT end the resizing of a split page, and do nothing else.
  untouched = (code == kEntKey || code == kExitKey) && tWindowManager::IsResizing() &&
              Shell().IsSplitPage(*this);
  focusChosen = focusChosen || pressed;
  if (untouched) {
    tWindowManager::SetResizing(false);
    RequestRedraw();
  } else if (!leftOver && slot < kSlottedKeys) {
    (this->*kKeySlots[slot])(pressed);
  }
  if (!pressed) Rearm();
}

void tWindow::RegisterKeyRepeat() {
  for (const tDeviceKey arrow :
       {tDeviceKey::Up, tDeviceKey::Down, tDeviceKey::Left, tDeviceKey::Right}) {
    Shell().SetKeyRepeat(*this, static_cast<int>(arrow), kArrowRepeatMs);
  }
}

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

  const tRef<tControl> control(CanFocus(focus) ? FindControl(focus) : nullptr);
  if (control) {
    const tAnswer answer = control->OnKey(arrow, pressed);
    if (answer != tAnswer::NotMine) {
      arrowKept = pressed;
      return OnAnswer(answer, focus, pressed);
    }
  }
  // A held arrow stops at the end of a list or a text; the next press leaves it.
  if (pressed && arrowKept) return BeepOnce();
  arrowKept = false;
  if (!pressed) return;

  const int to = NextFocus(arrow);
  if (to == focus || to == kNoControl) {
    if (!embedded || !parent->OnPageLeft(arrow)) return BeepOnce();
    if (control) control->EndEdit();
    return;
  }
  SetFocus(to);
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
  if (wasEditing && !control->IsEditing() && IsOnlyFor(*control)) Close();
}

void tWindow::OnExit(bool pressed) {
  const tRef<tControl> control(FindControl(focus));
  if (control && control->IsEditing()) {
    const tAnswer answer = control->OnKey(tKey::Exit, pressed);
    if (answer != tAnswer::NotMine) return OnAnswer(answer, focus, pressed);
    if (!IsOnlyFor(*control)) {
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
    Shell().OpenWindow(kPagesSelectorDialog);
  }
}

void tWindow::OnMenu(bool pressed) {
  if (key.kind != kPageWindow && key != kPagesSelectorDialog) {
    if (pressed) BeepOnce();
  } else if (!pressed) {
    if (key == kPagesSelectorDialog) Close();
    Shell().PushMenu(0);
  }
}

void tWindow::OnWpt(bool pressed) {
  if (key.kind != kPageWindow) {
    if (pressed) BeepOnce();
  } else if (!pressed) {
    Shell().OpenWindow(kFindCategoryDialog);
  }
}

void tWindow::OnZoomIn(bool pressed) {
  if (pressed) BeepOnce();
}
void tWindow::OnZoomOut(bool pressed) {
  if (pressed) BeepOnce();
}
void tWindow::OnBothZoomKeys(bool pressed) {
  if (pressed) BeepOnce();
}
void tWindow::OnSpareKey(bool pressed) {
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
