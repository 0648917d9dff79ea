#include "dialogs/nav/tides/day_graph.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "core/text/string.h"
#include "graphics/colours.h"

namespace {

constexpr int kWidth = tDayGraph::kSamples + 1;
constexpr int kMinutesPerDay = 1440;
constexpr int kFont = 12;

tRect Frame(tScreenPoint at) { return {at.x, at.y, at.x + kWidth, at.y + tDayGraph::kHeight}; }

void DrawGround(tCanvas& canvas, const tRect& frame) {
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawBox(frame, kBoxCallout);
}

void DrawDashes(tCanvas& canvas, tScreenPoint from, tScreenPoint to, int colour) {
  canvas.SetLogicalColor(kSlotLine, colour);
  canvas.SetColor(kSlotGap, kNoColour);
  canvas.SetFillPattern(3, 4);
  canvas.DrawLine(from, to, kLinePatterned1);
}

void DrawHours(tCanvas& canvas, const tRect& frame) {
  constexpr const char* kHours[] = {"MN", "3", "6", "9", "NN", "3", "6", "9", "MN"};
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.SetLogicalColor(kSlotText, kColourText);
  canvas.SelectFont(kFont);
  for (int i = 0; i < std::ssize(kHours); ++i) {
    const int x = frame.left + i * kWidth / (std::ssize(kHours) - 1);
    canvas.DrawVLine(x, frame.bottom, frame.bottom + 4);
    canvas.DrawText(x, frame.bottom + 18, kHours[i], kTextOnPoint);
  }
}

}  // namespace

void tDayGraph::Draw(tCanvas& canvas, tScreenPoint topLeft, int minuteOfDay) const {
  const tRect frame = Frame(topLeft);
  const auto y = [&](double level) {
    return frame.bottom - RoundToInt32(std::clamp(level, 0.0, 1.0) * kHeight);
  };
  canvas.PushState();
  DrawGround(canvas, frame);
  for (int i = 0; i < kSamples && !bars.empty(); ++i) {
    const tBar& bar = bars[i * bars.size() / kSamples];
    if (y(bar.from) == y(bar.to)) continue;
    canvas.SetLogicalColor(kSlotLine, bar.colour);
    canvas.DrawLine(frame.left + 1 + i, y(bar.from), frame.left + 1 + i, y(bar.to));
  }
  const int now = frame.left + minuteOfDay * kWidth / kMinutesPerDay;
  DrawDashes(canvas, {now, frame.top}, {now, frame.bottom}, kColourText);
  DrawDashes(canvas, {frame.left, y(zero)}, {frame.right, y(zero)}, kColourSeparator);
  DrawHours(canvas, frame);
  canvas.DrawBox(frame, kBoxFrame);
  canvas.PopState();
}

void tDayGraph::DrawNote(tCanvas& canvas, tScreenPoint topLeft, const tString& note) {
  const tRect frame = Frame(topLeft);
  canvas.PushState();
  DrawGround(canvas, frame);
  canvas.SetLogicalColor(kSlotText, kColourSubdued);
  canvas.SelectFont(kFont);
  canvas.DrawText(frame.left + kWidth / 2, frame.top + kHeight / 2, note, kTextOnPoint);
  canvas.PopState();
}
