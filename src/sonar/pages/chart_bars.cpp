#include "sonar/pages/chart_bars.h"

#include <algorithm>

#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "userdata/settings/water_sensors.h"

namespace {

constexpr int kFont = 19;
constexpr int kMargin = 6;

int LineHeight() { return tGraphics::GetFontMetrics(kFont).height + 2; }

tRect DrawGround(tCanvas& canvas, tRect free) {
  free.left = free.right - tGraphics::GetTextExtent(kFont, "0").width - 12;
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
  canvas.DrawBox(free);
  return free;
}

/** Gives what is seen of it. */
tRect DrawStretch(tCanvas& canvas, const tRect& bar, int top, int bottom, int logicalColour) {
  const tRect stretch = bar.And({bar.left, top, bar.right, bottom});
  if (stretch.Height() <= 3) return {};
  canvas.SetLogicalColor(kSlotFill, logicalColour);
  canvas.DrawBox(stretch, kBoxEdged);
  return stretch;
}

void WriteDownwards(tCanvas& canvas, const tRect& bar, int y, const tString& text, int flags = 0) {
  canvas.SelectFont(kFont);
  for (const tUnit letter : text) {
    canvas.DrawText((bar.left + bar.right + 1) / 2, y, tString(letter),
                    kTextSelected | kTextCentred | kTextRowTop | flags);
    y += LineHeight();
  }
}

}  // namespace

int DrawZoneAlarmBar(tCanvas& canvas, const tRect& free, const tZoomWindow& window) {
  const tRect bar = DrawGround(canvas, free);
  const tSonarAlarmSettings alarms = kSonarAlarmSettings.Load();
  const tRect zone =
      DrawStretch(canvas, bar, window.YOf(window.scale.Shown(alarms.zoneTop)),
                  window.YOf(window.scale.Shown(alarms.zoneBottom)), kColourZoneAlarm);
  if (zone.IsEmpty()) return bar.left - 1;

  const tString word = Tr("ALARM");
  const int height = word.Length() * LineHeight() + 3;
  canvas.SetLogicalColor(kSlotTextOutline, kColourZoneAlarm);
  if (height < zone.Height()) {
    WriteDownwards(canvas, bar, zone.top + kMargin, word);
  } else {
    const bool fitsAbove = zone.top - height - kMargin >= bar.top;
    WriteDownwards(canvas, bar, fitsAbove ? zone.top - height : zone.bottom + kMargin, word,
                   kTextOutlined);
  }
  return bar.left - 1;
}

int DrawZoomBar(tCanvas& canvas, const tRect& free, const tZoomWindow& window,
                const tSonarChartViewState& view) {
  const tRect bar = DrawGround(canvas, free);
  const auto rowsOf = [&](int level) {
    const tZoomWindow other{window.scale, level, view.zoomOffset[level]};
    return std::pair(window.YOf(other.Top()), window.YOf(other.Top() + other.Span()));
  };
  const auto [halfTop, halfBottom] = rowsOf(1);
  const auto [quarterTop, quarterBottom] = rowsOf(2);
  const int beyond = std::max(quarterBottom - halfBottom, 0);
  const tRect half = DrawStretch(canvas, bar, halfTop, halfBottom, kColourZoomBox);
  const tRect quarter = DrawStretch(canvas, {bar.left + 2, bar.top, bar.right - 2, bar.bottom},
                                    quarterTop - beyond, quarterBottom - beyond, kColourZoomBox);
  canvas.SetLogicalColor(kSlotLine, kColourSelectedText);
  if (!quarter.IsEmpty()) canvas.DrawBox(quarter, kBoxFrame);

  // Both labels go to the end at which the inner window leaves room.
  const int height = 2 * LineHeight() + 3;
  const bool atTop = quarter.top - half.top >= height + kMargin;
  const auto label = [&](const tRect& stretch, const char* text) {
    if (stretch.Height() < height) return;
    WriteDownwards(canvas, bar, atTop ? stretch.top + kMargin : stretch.bottom - height, text);
  };
  if (half.Height() - quarter.Height() >= height) label(half, "2X");
  label(quarter, "4X");
  return bar.left - 1;
}
