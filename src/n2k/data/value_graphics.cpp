#include "n2k/data/value_graphics.h"

#include <algorithm>
#include <array>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "graphics/colours.h"
#include "graphics/graphics.h"
#include "n2k/devices/vessel_layout.h"

namespace {

void DrawTrimTab(tCanvas& canvas, tBoatPlace side, double percent, const tRect& place,
                 int valueFont, int captionFont) {
  const int middle = (place.left + place.right) / 2;
  const tString caption = PlaceLabel(side);
  const tString value = IntText(RoundToInt32(percent)) + " %";
  canvas.SelectFont(captionFont);
  canvas.DrawText(middle, place.top, caption, kTextCentred | kTextOutlined);
  canvas.SelectFont(valueFont);
  canvas.DrawText(middle, place.bottom, value, kTextCentred | kTextBottom | kTextOutlined);

  constexpr int kGap = 2;
  const int half = (place.right - place.left) / 4;
  const int top = place.top + tGraphics::GetTextExtent(captionFont, caption).height + kGap;
  const int bottom = place.bottom - tGraphics::GetTextExtent(valueFont, value).height - kGap;
  if (bottom <= top) return;
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawBox(middle - half, top, middle + half, bottom);
  const int down = RoundToInt32((bottom - top) * std::clamp(percent, 0.0, 100.0) / 100);
  canvas.SetLogicalColor(kSlotFill, kColourSelectedGround);
  canvas.DrawBox(middle - half, top, middle + half, top + down);
  canvas.DrawBox(middle - half, top, middle + half, bottom, kBoxFrame);
}

}  // namespace

void DrawSteerArrow(tCanvas& canvas, int degrees, tScreenPoint centre, int size) {
  const int half = static_cast<int>(size * 0.894427191 / 2);
  const tScreenPoint tip = {0, (-9 * half >> 3) - 1};
  const tScreenPoint notch = {0, (3 * half >> 3) + 1};
  const int foot = 7 * half >> 3;
  const std::array<tScreenPoint, 3> wings[] = {{tip, {half, foot}, notch},
                                               {notch, {-half, foot}, tip}};
  canvas.PushState();
  canvas.SetColor(kSlotFill, kBlack);
  canvas.SetColor(kSlotLine, kBlack);
  canvas.SetColor(kSlotBevelOuterLight, kWhite);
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

void DrawTrimTabGauge(tCanvas& canvas, double portPercent, double starboardPercent,
                      const tRect& place, int valueFont, int captionFont) {
  tRect port = place;
  tRect starboard = place;
  port.right = starboard.left = (place.left + place.right) / 2;
  canvas.PushState();
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.SetLogicalColor(kSlotText, kColourText);
  DrawTrimTab(canvas, kPortPlace, portPercent, port, valueFont, captionFont);
  DrawTrimTab(canvas, kStarboardPlace, starboardPercent, starboard, valueFont, captionFont);
  canvas.PopState();
}
