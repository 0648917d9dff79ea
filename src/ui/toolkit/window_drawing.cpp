#include "graphics/callout.h"
#include "graphics/graphics.h"
#include "ui/toolkit/control_look.h"
#include "ui/toolkit/fitted_text.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window.h"

namespace {
constexpr int kFrame = 2;
constexpr int kTitleHeight = 19;
constexpr int kTitleFont = 12;
}  // namespace

tRect tWindow::Content() const {
  tRect inner = place.Shrunk(kFrame);
  if (!hasTitleBar || title.IsEmpty()) return inner;
  (titleAtLeft ? inner.left : inner.top) += kTitleHeight;
  return inner;
}

void tWindow::Paint() {
  if (embedded) return;  // the container's ground
  // The page may shine through what lies over it. Texts of one popup under those of the next would
  // only confuse.
  const bool overPage = key.kind != kPageWindow && Shell().LiesOnPage(*this);
  canvas->DrawBox(place, kBoxRaised, overPage ? tGraphics::GetScreenOptions().transparency : 0);
  if (hasTitleBar && !title.IsEmpty()) DrawTitle();
}

void tWindow::DrawTitle() {
  const tFocus state = IsInFront() ? tFocus::Front : tFocus::Behind;
  const int flags = kTextOnPoint | TextFlagsOf(state, true);
  tRect bar = place.Shrunk(kFrame);
  const int length = (titleAtLeft ? bar.Height() : bar.Width()) - 8;
  const tFittedText shown = FitLine(title, kTitleFont, length);
  canvas->SelectFont(shown.font);
  if (titleAtLeft) {
    bar.right = bar.left + kTitleHeight - 1;
    DrawRowGround(*canvas, bar, state);
    canvas->DrawText((bar.left + bar.right) / 2 + 1, (bar.top + bar.bottom) / 2, shown.text, flags,
                     90);
  } else {
    bar.bottom = bar.top + kTitleHeight - 1;
    DrawRowGround(*canvas, bar, state);
    canvas->DrawText((bar.left + bar.right) / 2, (bar.top + bar.bottom) / 2 + 1, shown.text, flags);
  }
}

void tWindow::Draw() {
  Paint();
  DrawControls();
}

void tWindow::DrawControls() {
  const tFocus state = IsInFront() ? tFocus::Front : tFocus::Behind;
  tControl* edited = nullptr;
  for (const tSeat& seat : seats) {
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
  if (!seat || seat->help.IsEmpty() || seat->control->IsEditing()) return;
  const tRect clip = canvas->ClipRect();
  DrawTextCallout(canvas, seat->help, seat->control->GetRect());
  canvas->SetClipRect(clip);
}

void tWindow::DrawArrowMark(tScreenPoint at, int degrees, int size) {
  const std::array<tScreenPoint, 3> head = {{{-size, size / 2}, {0, -size / 2}, {size, size / 2}}};
  canvas->FillTriangle(head, kTriangleOutlined, degrees, at);
}
