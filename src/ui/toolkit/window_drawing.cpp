#include "core/kernel_lock.h"
#include "graphics/callout.h"
#include "graphics/graphics.h"
#include "ui/toolkit/control_look.h"
#include "ui/toolkit/fitted_text.h"
#include "ui/toolkit/popup_look.h"
#include "ui/toolkit/window.h"

namespace {
constexpr int kFrame = 2;
constexpr int kTitleHeight = 19;
constexpr int kPageTitleHeight = 22;
constexpr int kTitleFont = 12;
constexpr int kTitleMargin = 4;
}  // namespace

tRect tWindow::TitleBar() const {
  if (!hasTitleBar || title.IsEmpty() || embedded) return {};
  tRect bar = place.Shrunk(kFrame);
  const int height = key.kind == kPageWindow ? kPageTitleHeight : kTitleHeight;
  (titleAtLeft ? bar.right : bar.bottom) = (titleAtLeft ? bar.left : bar.top) + height - 1;
  return bar;
}

tRect tWindow::Content() const {
  tRect inner = place.Shrunk(kFrame);
  const tRect bar = TitleBar();
  if (!bar.IsEmpty())
    (titleAtLeft ? inner.left : inner.top) = (titleAtLeft ? bar.right : bar.bottom) + 1;
  return inner;
}

bool tWindow::IsPopup() const {
  // Two dialogs have keys of the kind of menu rows.
  const bool isDialog = key.kind == kDialogWindow || (key.kind == kMenuItemWindow && hasTitleBar);
  return !embedded && (isDialog || key.kind == kAlarmWindow);
}

void tWindow::ShowAs(int code) {
  shownAs = code;
  if (hidden || code == kCovered || !built || place.IsEmpty()) return;
  SettleFocus();
  canvas->SetClipRect(place);
  Draw();
  if (code == kShowUnderPopup && IsPopup()) DrawVeil(*canvas, place);
  if (code != kShowPicked) return;
  canvas->SetClipRect(place);
  canvas->DrawBox(place, kBoxFrameSelected);
  canvas->DrawBox(place.Shrunk(2), kBoxFrameSelected);
}

void tWindow::Paint() {
  if (embedded) return;  // the container's ground
  const bool floats = key.kind != kPageWindow && !opaque;
  floats ? DrawPopupGround(*canvas, place) : canvas->DrawBox(place, kBoxRaised);
  if (floats && IsPopup()) DrawPopupEdge(*canvas, place, IsInFront());
  if (!TitleBar().IsEmpty()) DrawTitle();
}

void tWindow::DrawTitle() {
  const tFocus state = IsInFront() ? tFocus::Front : tFocus::Behind;
  tRect bar = TitleBar();
  DrawRowGround(*canvas, bar, state);
  const int middle = (bar.top + bar.bottom) / 2;
  if (titleIcon != tIconSet::kNoIcon) {
    const tSize size = tGraphics::GetIconSize(0, titleIcon);
    bar.right -= size.width + kTitleMargin;
    canvas->DrawIcon(bar.right, middle - size.height / 2, titleIcon);
  }
  const int length = (titleAtLeft ? bar.Height() : bar.Width()) - 2 * kTitleMargin;
  const tFittedText shown = FitLine(title, kTitleFont, length);
  canvas->SelectFont(shown.font);
  const int centre = (bar.left + bar.right + 1) / 2 - (titleAtLeft ? 2 : 0);  // room for tails
  canvas->DrawText(centre, middle, shown.text, kTextOnPoint | TextFlagsOf(state, true),
                   titleAtLeft ? 90 : 0);
}

void tWindow::Draw() {
  Paint();
  DrawControls();
}

void tWindow::DrawControls() {
  const tFocus state = IsInFront() ? tFocus::Front : tFocus::Behind;
  tControl* edited = nullptr;
  for (const tSeat& seat : seats) {
    KernelSafePoint();
    if (seat.id == focus && seat.control->IsEditing()) {
      edited = seat.control.Get();  // what drops down lies over the others
    } else {
      seat.control->Draw(*canvas, seat.id == focus ? state : tFocus::None);
    }
  }
  if (edited) edited->Draw(*canvas, state);
  if (ShowsHelp() && explainsControls) DrawHelp();
}

void tWindow::DrawHelp() {
  const tSeat* seat = SeatOf(focus);
  if (!seat || seat->help.IsEmpty()) return;
  if (seat->control->IsEditing() && !seat->control->IsLive()) return;
  const tRect control = seat->control->GetRect();
  std::vector<tRect> keptFree{control};
  const tWindow* outer = this;
  for (tRect inner = control;; inner = outer->place, outer = outer->parent.Get()) {
    for (const tSeat& other : outer->seats) {
      if (&other == seat || !other.control->IsVisible()) continue;
      tRect area = other.control->GetRect();
      if (area.Contains(inner)) area.bottom = area.top + kTitleHeight;  // a frame with its title
      keptFree.push_back(area);
    }
    if (!outer->embedded) break;
    const tRect& container = outer->parent->place;
    const int tabsEnd = outer->place.top - 1;
    keptFree.push_back({container.left, container.top, container.right, tabsEnd});
  }
  keptFree.push_back(outer->TitleBar());
  const tRect& window = outer->place;
  const tRect beside{window.left, control.top, window.right, control.bottom};
  const tRect clip = canvas->ClipRect();
  DrawTextCallout(canvas, seat->help, std::array{control, beside, window}, keptFree);
  canvas->SetClipRect(clip);
}

void tWindow::DrawArrowMark(tScreenPoint at, int degrees, int size) {
  const std::array<tScreenPoint, 3> head = {{{-size, size / 2}, {0, -size / 2}, {size, size / 2}}};
  canvas->FillTriangle(head, kTriangleOutlined, degrees, at);
}
