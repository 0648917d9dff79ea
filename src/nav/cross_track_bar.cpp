#include "nav/cross_track_bar.h"

#include <cstdlib>

#include "nav/present.h"
#include "services/eventgen/event_generator.h"

void DrawCrossTrackBar(tCanvas& canvas, tScreenPoint top, tSize size, int offset, bool isRimmed) {
  constexpr int kDots = 3, kDotRadius = 3, kRimRadius = 5, kShaft = 6;
  constexpr int kRightArrow = 22, kLeftArrow = 23;
  if (!PresentNow().nav.fix.valid && !EventGenerator().listeners.BlinkPhase()) return;
  const int y = top.y + size.height / 2, end = size.width / 2;
  const int beyond = std::abs(offset) <= end ? 0 : offset > 0 ? 1 : -1;

  canvas.PushState();
  for (int dot = -kDots; dot <= kDots; ++dot) {
    if (beyond != 0 && dot == beyond * kDots) continue;
    const int x = top.x + end * dot / kDots;
    canvas.SetLogicalColor(kSlotLine, kColourTextOutline);
    if (isRimmed) canvas.DrawCircle(x, y, kRimRadius, kCircle2);
    canvas.SetLogicalColor(kSlotLine, kColourText);
    canvas.SetLogicalColor(kSlotFill, dot == 0 ? kColourText : kColourWindow);
    canvas.DrawCircle(x, y, kDotRadius, kDiscOutlined);
  }
  canvas.SetColor(kSlotLine, kLightRed);
  if (beyond == 0) {
    canvas.DrawLine(top.x + offset, top.y, top.x + offset, top.y + size.height - 1, kLine3);
  } else {
    const int x = top.x + beyond * end;
    canvas.DrawLine(x - beyond * kShaft, y, x, y, kLine3);
    canvas.SelectIconSet(0);
    canvas.DrawIcon(x, y, beyond > 0 ? kRightArrow : kLeftArrow, true);
  }
  canvas.PopState();
}
