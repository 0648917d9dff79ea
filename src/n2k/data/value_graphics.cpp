#include "n2k/data/value_graphics.h"

#include <algorithm>
#include <array>

#include "core/text/string.h"
#include "graphics/colours.h"

void DrawSteerArrow(tCanvas& canvas, int degrees, tScreenPoint centre, int size) {
  const int half = static_cast<int>(size * 0.894427191 / 2);
  const tScreenPoint tip = {0, (-9 * half >> 3) - 1};
  const tScreenPoint notch = {0, (3 * half >> 3) + 1};
  const int foot = 7 * half >> 3;
  const std::array<tScreenPoint, 3> wings[] = {{tip, {half, foot}, notch},
                                               {notch, {-half, foot}, tip}};
  canvas.PushState();
  canvas.SetLogicalColor(kSlotFill, kColourText);
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.SetLogicalColor(kSlotBevelOuterLight, kColourTextOutline);
  for (const int style : {kTriangleRimmed, kTriangleOutlined}) {
    for (const auto& wing : wings)
      canvas.FillTriangle(wing, style, (degrees % 360 + 360) % 360, centre);
  }
  canvas.PopState();
}

void DrawLevelBar(tCanvas& canvas, int centivolts, const tRect& place) {
  constexpr int kEmpty = 210;
  constexpr int kRange = 80;
  const int percent = std::min((centivolts - kEmpty) * 100 / kRange, 100);
  const int middle = (place.top + place.bottom) / 2;
  canvas.PushState();
  canvas.SetColor(kSlotFill, percent <= 30   ? kLightRed
                             : percent <= 60 ? kLightYellow
                                             : kLightGreen);
  if (percent > 0) {
    const int right = place.left + (place.right - place.left) * percent / 100;
    canvas.DrawBox(place.left, place.top, right, place.bottom);
  }
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.DrawBox(place, kBoxFrame);
  canvas.DrawText(place.left + 2, middle, "-", kTextCapMiddle);
  canvas.DrawText(place.right - 2, middle, "+", kTextCapMiddle | kTextRight);
  canvas.PopState();
}
