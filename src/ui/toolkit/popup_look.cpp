#include "ui/toolkit/popup_look.h"

#include "graphics/display.h"
#include "graphics/graphics.h"
#include "ui/toolkit/control_look.h"

namespace {

constexpr int kSharpAbove = 19;  // 30 % of transparency: who sets more wants to see the page
constexpr int kShadowWidth = 6;
// In sixty-fourths of what still shines through.
constexpr int kDeepestShadow = 40, kShadowStep = 4;
constexpr int kVeil = 52, kNightVeil = 42;

void Darken(tCanvas& canvas, const tRect& area, int transparency) {
  if (!area.IsEmpty()) canvas.DrawBox(area, kBoxFilled, transparency);
}

}  // namespace

void DrawPopupGround(tCanvas& canvas, const tRect& place) {
  const int transparency = tGraphics::GetScreenOptions().transparency;
  if (transparency > 0 && transparency <= kSharpAbove) canvas.Blur(place);
  canvas.DrawBox(place, kBoxRaised, transparency);
  canvas.SetLogicalColor(kSlotTextOutline, kColourWindow);
}

int TextFlagsOnPopup(tFocus focus, bool enabled) {
  const bool isSharp = tGraphics::GetScreenOptions().transparency > kSharpAbove;
  return TextFlagsOf(focus, enabled) | (isSharp && focus == tFocus::None ? kTextOutlined : 0);
}

void DrawPopupShadow(tCanvas& canvas, const tRect& place) {
  canvas.PushState();
  canvas.SetClipRect(place.Shrunk(-kShadowWidth));
  canvas.SetLogicalColor(kSlotFill, kColourInk);
  for (int away = 1; away <= kShadowWidth; ++away) {
    const int transparency = kDeepestShadow + (away - 1) * kShadowStep;
    const int x = place.right + away, y = place.bottom + away;
    Darken(canvas, {x, place.top + away, x, y}, transparency);
    Darken(canvas, {place.left + away, y, x - 1, y}, transparency);
  }
  canvas.PopState();
}

void DrawPopupEdge(tCanvas& canvas, const tRect& place, bool inFront) {
  DrawPopupShadow(canvas, place);
  if (!inFront) return;
  canvas.PushState();
  // At night nothing is darker than the page, and brightness alone tells what matters.
  canvas.SetLogicalColor(kSlotLine, tDisplay::IsNight() ? kColourText : kColourSelectedGround);
  canvas.DrawBox(place, kBoxFrame2);
  canvas.PopState();
}

void DrawVeil(tCanvas& canvas, const tRect& place) {
  canvas.PushState();
  canvas.SetClipRect(place);
  canvas.SetLogicalColor(kSlotFill, kColourInk);
  Darken(canvas, place, tDisplay::IsNight() ? kNightVeil : kVeil);
  canvas.PopState();
}
