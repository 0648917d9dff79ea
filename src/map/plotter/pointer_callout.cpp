#include "map/plotter/pointer_callout.h"

#include <array>

#include "graphics/graphics.h"

void DrawCallout(tCanvas& canvas, tScreenPoint anchor, const tString& text, int font,
                 int textColour, int boxColour, tCalloutSide side) {
  constexpr int kAir = 2, kAbove = 13, kAside = 9, kScreenMiddle = 402;
  constexpr tSize kScreen{800, 600};
  if (text.IsEmpty()) return;
  const tSize letters = tGraphics::GetTextExtent(font, text);
  const tSize size{letters.width + 2 * kAir, letters.height + 2 * kAir};
  const bool isLeft = side == tCalloutSide::Left ||
                      (side == tCalloutSide::ByScreenHalf && anchor.x < kScreenMiddle);
  const int left = isLeft ? anchor.x - kAside - size.width + 1 : anchor.x + kAside;
  const int top = anchor.y - kAbove - size.height + 1;
  const tRect box = tRect::At({std::max(0, std::min(left, kScreen.width - size.width)),
                               std::max(0, std::min(top, kScreen.height - size.height))},
                              size);
  const int foot = isLeft ? box.right - kAside : box.left;
  const std::array<tScreenPoint, 3> pointer{
      {anchor, {foot, box.bottom}, {foot + kAside, box.bottom}}};

  canvas.PushState();
  canvas.SetColor(kSlotFill, boxColour);
  canvas.FillTriangle(pointer);
  canvas.DrawBox(box);
  canvas.SetColor(kSlotText, textColour);
  canvas.SelectFont(font);
  canvas.DrawText(box.left + kAir, box.top + kAir, text);
  canvas.PopState();
}
