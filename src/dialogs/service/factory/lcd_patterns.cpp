#include "dialogs/service/factory/lcd_patterns.h"

#include <bit>

#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "kernel/host/lcd.h"

namespace {

constexpr tRect kScreen{0, 0, 799, 599};

void Fill(tCanvas& canvas, const tRect& area, int colour, int style = kBoxFilled) {
  canvas.SetColor(kSlotFill, colour);
  canvas.DrawBox(area, style);
}

void DrawColourBars(tCanvas& canvas) {
  constexpr int kBars[] = {kLightRed,     kLightBlue, kGreen,     kLightGreen, kLightYellow,
                           kLightMagenta, kDarkGray,  kLightGray, kBlack};
  canvas.SetColor(kSlotLine, kBlack);
  Fill(canvas, kScreen, kWhite, kBoxCallout);
  for (int bar = 0; bar < std::ssize(kBars); ++bar) {
    const int left = kScreen.Width() * bar / 9;
    Fill(canvas, {left + 22, 12, left + 66, 588}, kBars[bar], kBoxCallout);
  }
}

void DrawStripes(tCanvas& canvas, int phase) {
  constexpr int kIcon = 410;
  constexpr int kSide = 32;
  const tBitmap tile({kSide, kSide});
  if (!tile) return;
  for (int row = 0; row < kSide; ++row) {
    const std::uint32_t bits = std::rotr(std::uint32_t{0xFF}, row + phase);
    for (int x = 0; x < kSide; ++x) tile.Row(row)[x] = (bits >> x & 1) != 0 ? kBlack : kWhite;
  }
  tGraphics::SetIcon(0, kIcon, tile, {});
  canvas.SetPatternBitmap(kIcon);
  canvas.DrawBox(kScreen, kBoxPattern);
}

void DrawTextSamples(tCanvas& canvas) {
  constexpr int kFont = 10;
  constexpr struct {
    int top, flags, box;
  } kSamples[] = {{0, kTextSelected, kBoxSelected},
                  {60, kTextSelected | kTextGreyed, kBoxSelected},
                  {160, kTextSelected | kTextNotInFront, kBoxSelectedBehind},
                  {220, kTextPlain, kBoxSelectedBehind}};
  const tString text = "Testing 1..2..3..";
  const tSize size = tGraphics::GetTextExtent(kFont, text);
  canvas.SelectFont(kFont);
  for (const auto& sample : kSamples) {
    canvas.DrawBox(tRect::At({0, sample.top}, {size.width + 20, size.height + 20}), sample.box);
    canvas.DrawText(10, sample.top + 10, text, sample.flags);
  }
}

void DrawTrim(tCanvas& canvas) {
  canvas.SelectFont(13);
  canvas.DrawBox({400, 0, 799, 115}, kBoxSelected);
  canvas.DrawText(440, 10, "Contrast Pot " + IntText(GetContrastPot()), kTextSelected);
  canvas.DrawText(440, 60, "PWM Duty 50%", kTextSelected);
}

void DrawFramesAndGrille(tCanvas& canvas) {
  int inset = 0;
  for (const int colour : {kLightRed, kLightBlue, kLightGreen}) {
    canvas.SetColor(kSlotLine, colour);
    canvas.DrawBox(kScreen.Shrunk(inset++), kBoxFrame);
  }
  canvas.SetColor(kSlotLine, kLightRed);
  canvas.DrawVLine(kScreen.Width() / 2, kScreen.top, kScreen.bottom);
  canvas.DrawHLine(kScreen.left, kScreen.Height() / 2, kScreen.right);
  for (int x = kScreen.left; x <= kScreen.right; ++x) {
    canvas.SetColor(kSlotLine, x % 2 == 0 ? kBlack : kWhite);
    canvas.DrawVLine(x, 304, 344);
  }
}

void DrawTestCard(tCanvas& canvas) {
  DrawStripes(canvas, 0);
  DrawTextSamples(canvas);
  int y = 5;
  for (const int icon : {10000, 10006, 10007, 10017, 10018, 10009}) {
    canvas.DrawIcon(580, std::exchange(y, y + 40), icon);
  }
  DrawFramesAndGrille(canvas);
  DrawTrim(canvas);
}

}  // namespace

void DrawLcdPattern(tCanvas& canvas, tLcdPattern pattern, int phase) {
  using enum tLcdPattern;
  canvas.PushState();
  // clang-format off
  switch (pattern) {
    case ColourBars:    DrawColourBars(canvas); break;
    case TestCard:      DrawTestCard(canvas); break;
    case Green:         Fill(canvas, kScreen, kGreen); break;
    case MovingStripes: DrawStripes(canvas, phase); break;
    case Water:         Fill(canvas, kScreen, kMapWater); break;
    case Land:          Fill(canvas, kScreen, kMapLand); break;
    case Gray:          Fill(canvas, kScreen, kLightGray); break;
  }
  // clang-format on
  canvas.PopState();
}
