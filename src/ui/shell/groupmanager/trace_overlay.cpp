#include "ui/shell/groupmanager/trace_overlay.h"

#include <algorithm>

#include "core/text/number_text.h"
#include "core/trace.h"
#include "graphics/canvas.h"
#include "graphics/colours.h"
#include "kernel/task.h"

namespace {

constexpr int kLinesAtLeft = 34;
constexpr int kLineHeight = 11;
constexpr int kColumnWidth = 15;
constexpr std::size_t kMostTasks = 25;

void DrawTraceLines(tCanvas& canvas) {
  canvas.SetColor(kSlotText, kBlack);
  canvas.SetColor(kSlotTextOutline, kWhite);
  canvas.SelectFont(2);
  for (int line = 0; line < kTraceLines; ++line) {
    const bool left = line < kLinesAtLeft;
    const int row = left ? line : line - kLinesAtLeft;
    canvas.DrawText(left ? 50 : 450, row * kLineHeight, tString(TraceLine(line)), kTextOutlined);
  }
}

/** A bar for each task: half the screen's height when it had the processor all the last second. */
void DrawTaskLoads(tCanvas& canvas) {
  const auto loads = TaskLoads();
  canvas.SetColor(kSlotFill, kLightRed);
  canvas.SelectFont(3);
  int all = 0;
  for (std::size_t i = 0; i < std::min(loads.size(), kMostTasks); ++i) {
    const int x = kColumnWidth * static_cast<int>(i);
    const int milliseconds = loads[i].microseconds / 1000;
    all += milliseconds;
    const int height = std::min(milliseconds * 600 / 1000, 599);
    if (height > 0) canvas.DrawBox(x, 599 - height / 2, x + kColumnWidth - 1, 599);
    canvas.DrawText(x, 580, tString(loads[i].name), kTextOutlined, 90);
    canvas.DrawText(x, 597, IntText((milliseconds + 5) / 10), kTextOutlined | kTextBottom);
  }
  canvas.DrawText(0, 0, IntText(all), kTextOutlined);
}

}  // namespace

void DrawTraceOverlay(tCanvas& canvas) {
  canvas.SetClipRect(0, 0, 799, 599);
  DrawTraceLines(canvas);
  DrawTaskLoads(canvas);
  canvas.SetRestingColours();
}
