#include "services/pclink/programming_screen.h"

#include <cstdint>

#include "core/text/string.h"
#include "graphics/canvas.h"

namespace {

constexpr int kChunk = 131072;
constexpr tRect kBar{80, 480, 720, 540};
constexpr int kFont = 12;

}  // namespace

void ShowProgrammingScreen(int imageBytes) {
  tCanvas canvas;
  canvas.UseFrameBuffer();
  canvas.SetClipRect(0, 0, 799, 599);
  canvas.SetColor(kSlotFill, kWhite);
  canvas.SetColor(kSlotText, kBlack);
  canvas.SelectFont(kFont);
  canvas.DrawBox(0, 0, 799, 599);
  canvas.DrawText(10, 10, tString("Flash programming status"));
  canvas.DrawText(10, 30, tString("DO NOT disconnect power!"));
  canvas.SetColor(kSlotFill, kBlack);
  canvas.SetColor(kSlotLine, kBlack);
  canvas.DrawBox(kBar, kBoxFrame);
  // The last chunk is never seen as done: the unit starts again with it.
  const std::int64_t sent = (imageBytes - 1) / kChunk * kChunk;
  const int end = kBar.left + static_cast<int>(sent * (kBar.right - kBar.left) / imageBytes);
  canvas.DrawBox(kBar.left, kBar.top + 1, end, kBar.bottom - 1);
  canvas.PresentToScreen();
}
