#include "ui/toolkit/control_look.h"

#include <algorithm>
#include <array>

#include "graphics/colours.h"
#include "graphics/display.h"

int TextFlagsOf(tFocus focus, bool enabled) {
  int flags = enabled ? kTextPlain : kTextGreyed;
  if (focus != tFocus::None) flags |= kTextSelected;
  if (focus == tFocus::Behind) flags |= kTextNotInFront;
  return flags;
}

void DrawRowGround(tCanvas& canvas, const tRect& at, tFocus focus) {
  if (focus == tFocus::None) return;
  canvas.DrawBox(at, focus == tFocus::Front ? kBoxSelected : kBoxSelectedBehind);
}

void DrawWell(tCanvas& canvas, const tRect& at, tFocus focus, bool enabled) {
  canvas.SetLogicalColor(kSlotFill, enabled ? kColourPage : kColourWindow);
  canvas.DrawBox(at, !enabled                 ? kBoxSunkenGreyed
                     : focus == tFocus::Front ? kBoxSunkenSelected
                                              : kBoxEdged);
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
  if (!enabled || focus != tFocus::Front || !tDisplay::IsNight()) return;
  // The colour of the selection is darker at night than the edge of the other fields.
  canvas.PushState();
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.DrawBox(at, kBoxFrame2);
  canvas.PopState();
}

void DrawCheckMark(tCanvas& canvas, const tRect& box, bool checked, bool enabled) {
  DrawWell(canvas, box, tFocus::None, enabled);
  if (!checked) return;
  const auto part = [&](int seventeenths) { return box.Width() * seventeenths / 17; };
  const tScreenPoint foot{box.left + part(7), box.top + part(12)};
  canvas.SetLogicalColor(kSlotLine, enabled ? kColourText : kColourGreyedText);
  canvas.DrawLine({foot.x - part(4), foot.y - part(4)}, foot, kLine3);
  canvas.DrawLine(foot, {foot.x + part(6), foot.y - part(8)}, kLine3);
  canvas.SetLogicalColor(kSlotLine, kColourText);
}

void DrawArrowHead(tCanvas& canvas, tScreenPoint at, int degrees, int size, int logicalColour) {
  const std::array<tScreenPoint, 3> head = {
      {{-size, (size + 1) / 2}, {0, -(size + 1) / 2}, {size, (size + 1) / 2}}};
  canvas.SetLogicalColor(kSlotFill, logicalColour);
  canvas.FillTriangle(head, kTriangleFilled, degrees, at);
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
}

void DrawScrollBar(tCanvas& canvas, const tRect& at, int first, int seen, int all) {
  constexpr int kTrackWidth = 10;
  constexpr int kArrowRoom = 14;
  constexpr int kShortestThumb = 16;
  const int middle = (at.left + at.right) / 2;
  const bool more = first + seen < all;
  DrawArrowHead(canvas, {middle, at.top + 7}, 0, 5, first > 0 ? kColourText : kColourSeparator);
  DrawArrowHead(canvas, {middle, at.bottom - 7}, 180, 5, more ? kColourText : kColourSeparator);

  const tRect track{middle - kTrackWidth / 2, at.top + kArrowRoom, middle + kTrackWidth / 2,
                    at.bottom - kArrowRoom};
  if (track.Height() < kShortestThumb || all <= 0) return;
  canvas.SetLogicalColor(kSlotFill, kColourPanel);
  canvas.DrawBox(track, kBoxEdged);
  const int thumb =
      std::clamp(track.Height() * std::min(seen, all) / all, kShortestThumb, track.Height());
  const int way = track.Height() - thumb;
  const int last = std::max(all - seen, 1);
  const int top =
      track.top + static_cast<int>(std::int64_t{way} * std::clamp(first, 0, last) / last);
  canvas.SetLogicalColor(kSlotFill, kColourSeparator);
  canvas.DrawBox(track.left, top, track.right, top + thumb - 1);
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
}
