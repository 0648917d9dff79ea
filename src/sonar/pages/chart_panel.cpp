#include "sonar/pages/chart_panel.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "sonar/pages/chart_bars.h"

namespace {

// The narrowest panels that have room for these.
constexpr int kWidthForBothBars = 390;
constexpr int kWidthForZoomBar = 286;
constexpr int kWidthForScope = 266;
constexpr int kWidthForWords = 401;

constexpr int kLabelFont = 10;
constexpr int kTickIcon = 179;
constexpr int kRowsBetweenNumbers = 55;

struct tScaleFonts {
  int limits;
  int others;
};

tScaleFonts FontsOf(const tChartPanel::tOrder& order) {
  if (!order.isMain) return {19, 19};
  return order.window.level == 0 ? tScaleFonts{22, 19} : tScaleFonts{20, 20};
}

int WidthOf(int font, const tString& text) { return tGraphics::GetTextExtent(font, text).width; }

int ScopeWidth(int panelWidth, const tSonarRange& range) {
  if (range.pingSpeed > 0 && panelWidth > 533) return 76;
  return panelWidth < 400 ? 38 : 58;
}

void Fill(tCanvas& canvas, const tRect& place, int logicalColour) {
  if (place.IsEmpty()) return;
  canvas.SetLogicalColor(kSlotFill, logicalColour);
  canvas.DrawBox(place);
}

/** Gives what is left of `free`. */
tRect DrawBars(tCanvas& canvas, tRect free, const tChartPanel::tOrder& order,
               const tSonarChartViewState& view) {
  const int width = order.place.Width();
  const int edge = free.right;
  if (order.zoneBar && (!order.zoomBar || width >= kWidthForBothBars)) {
    free.right = DrawZoneAlarmBar(canvas, free, order.window);
  }
  if (order.zoomBar && width >= kWidthForZoomBar) {
    free.right = DrawZoomBar(canvas, free, order.window, view);
  }
  if (free.right == edge) return free;
  canvas.SetLogicalColor(kSlotLine, kColourSubdued);
  canvas.DrawVLine(free.right--, free.top, free.bottom);
  return free;
}

void DrawDepthScale(tCanvas& canvas, int x, const tRect& free, const tZoomWindow& window,
                    const tScaleFonts& fonts) {
  const tDepthScale& scale = window.scale;
  const int top = window.YOf(scale.top), bottom = window.YOf(scale.Bottom());
  const int half = tGraphics::GetFontMetrics(fonts.limits).height / 2;
  Fill(canvas, {x - 1, free.top, x + 1, free.bottom}, kColourTextOutline);
  Fill(canvas, {x, top + half, x, bottom - half}, kColourText);

  const auto write = [&](int y, const tString& text, int font) {
    KernelSafePoint();  // a font takes its time when it is first used
    canvas.SelectFont(font);
    canvas.DrawText(std::min(x, free.right - WidthOf(font, text) / 2), y, text,
                    kTextOnPoint | kTextOutlined);
  };
  const tTicks ticks = tTicks::Apart(window.Span() * kRowsBetweenNumbers / window.rows);
  ticks.ForEach(scale.top, scale.Bottom(), [&](double depth, bool isMajor) {
    const int y = window.YOf(depth);
    if (y < free.top - half || y > free.bottom + half) return;
    const bool hasRoom = y - top > 3 * half / 2 && bottom - y > 3 * half / 2;
    if (isMajor && hasRoom) return write(y, ticks.Label(depth), fonts.others);
    canvas.DrawIcon(x, y, kTickIcon, true);
  });
  write(top, LimitText(scale.top), fonts.limits);
  write(bottom, LimitText(scale.Bottom()), fonts.limits);
}

void DrawLabels(tCanvas& canvas, const tRect& chart, const tChartPanel::tOrder& order) {
  constexpr int kFlags = kTextBottom | kTextOutlined;
  const int y = chart.bottom - 3;
  canvas.SelectFont(kLabelFont);
  if (order.zoomLabel && order.window.level > 0) {
    const tString times = IntText(1 << order.window.level) + "X";
    const bool isWide = order.place.Width() >= kWidthForWords;
    canvas.DrawText(chart.left + 4, y, isWide ? times + " " + Tr("Zoom") : times, kFlags);
  }
  canvas.DrawText((chart.left + chart.right) / 2, y, order.frequencyLabel, kFlags | kTextCentred);
}

}  // namespace

int tZoomWindow::YOf(double depth) const {
  return y + RoundToInt32(std::clamp((depth - Top()) * rows / Span(), -1e4, 1e4));
}

void tChartPanel::DrawScope(tCanvas& canvas, const tRect& place,
                            const tSonarChartView::tOrder& rows, const tSonarRange& range) {
  Fill(canvas, place, kColourPanel);
  if (!last.Fetch(rows.frequency, kChartDisplay, range)) return;
  const tSonarPing& ping = last.ping;
  std::vector<std::uint8_t> echoOfRow(rows.pingRows);
  ResampleColumn(ping.samples, echoOfRow);
  const int bottom = ping.bottom * rows.pingRows / kPingSamples;
  for (int y = place.top; y <= place.bottom; ++y) {
    const int row = rows.firstRow + y - place.top;
    if (row >= rows.pingRows) break;
    const int excess = echoOfRow[row] - last.threshold;
    if (excess < 0) continue;
    const tRegion region = ping.bottom > 0 && row >= bottom ? kBottomRegion : kWaterRegion;
    const int length = 2 + excess * (place.Width() - 3) / (256 - last.threshold);
    canvas.SetColor(kSlotLine, last.colours.IndexOf(region, excess));
    canvas.DrawCenteredBarLine(place.left, y, place.left + length, place.right);
  }
}

void tChartPanel::Draw(tCanvas& canvas, const tOrder& order, const tSonarRange& range,
                       const tSonarChartViewState& view) {
  const tZoomWindow& window = order.window;
  canvas.SetClipRect(order.place);
  canvas.DrawBox(order.place, kBoxInnerFrame);
  const tRect inside = order.place.Shrunk(2);
  chart = {};
  if (inside.IsEmpty()) return;
  canvas.SetClipRect(inside);
  const tRect free = DrawBars(canvas, inside, order, view);

  // The numbers stand on the chart's edge, half over the scope.
  const tScaleFonts fonts = FontsOf(order);
  const bool hasScope = order.scope && order.place.Width() >= kWidthForScope;
  const int widest = std::max(WidthOf(fonts.limits, LimitText(window.scale.Bottom())),
                              WidthOf(fonts.others, "0.0"));
  const int scaleX =
      free.right - 2 - std::max(widest / 2, hasScope ? ScopeWidth(order.place.Width(), range) : 0);

  const int rangeTop = window.YOf(window.scale.top);
  chart = {free.left, std::max(free.top, rangeTop), scaleX - 2, free.bottom};
  const tSonarChartView::tOrder rows{
      .frequency = order.frequency,
      .pingRows = RoundToInt32((window.rows << window.level) * tSonarRange::kPingPart),
      .firstRow = chart.top - rangeTop,
      .zoomLevel = window.level};
  Fill(canvas, {free.left, free.top, free.right, chart.top - 1}, kColourPanel);
  if (!echoes.Draw(canvas, chart, rows)) Fill(canvas, chart, kColourPage);
  KernelSafePoint();

  const tRect strip{scaleX + 2, chart.top, free.right, free.bottom};
  hasScope ? DrawScope(canvas, strip, rows, range) : Fill(canvas, strip, kColourPage);

  canvas.SetLogicalColor(kSlotText, kColourText);
  canvas.SetLogicalColor(kSlotTextOutline, kColourPage);
  DrawDepthScale(canvas, scaleX, free, window, fonts);
  DrawLabels(canvas, chart, order);
  canvas.SetRestingColours();
}
