#include "pages/map/status_bar.h"

#include "core/text/translate.h"
#include "graphics/graphics.h"

void tStatusBar::Draw(tCanvas& canvas, const tMapLayout& layout, bool showsPosition) {
  constexpr int kPositionFont = 29, kRangeFont = 12, kUnitFont = 4, kRangeIcon = 159;
  constexpr int kRangeField = 114;
  const tRect& window = layout.window;
  const int right = window.right, baseline = window.bottom - 9;
  const tRect band{window.left + 3, window.bottom - tMapLayout::kStatusBarHeight, right - 3,
                   window.bottom - 2};
  const int positionWidth = tGraphics::GetTextExtent(kPositionFont, position).width;
  isTooNarrow = isTooNarrow || band.Width() < positionWidth + kRangeField + 10;

  canvas.SetLogicalColor(kSlotText, kColourText);
  canvas.SetLogicalColor(kSlotTextOutline, kColourTextOutline);
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
  if (!layout.hasStatusBar || isTooNarrow) {
    // On a ground of its own: the names of places come close.
    const tRect map = layout.OpenArea();
    canvas.SelectFont(kRangeFont);
    canvas.SetLogicalColor(kSlotLine, kColourMapOutline);
    canvas.DrawText(map.left + 5, map.bottom - 8, range + unit, kTextBoxed | kTextBaseline);
  }
  if (!layout.hasStatusBar) return;

  canvas.DrawBox(band);
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  tRect field{band.left, band.top + 2, band.right, band.bottom - 1};
  if (!isTooNarrow) {
    canvas.DrawBox(right - kRangeField + 2, field.top, field.right, field.bottom, kBoxSunkenThin);
    field.right = right - kRangeField - 2;
    canvas.SelectFont(kRangeFont);
    if (isChartScale) {
      canvas.DrawText(right - 87, window.bottom - 15, Tr("Rng:"), kTextCentred | kTextMiddle);
    } else {
      canvas.DrawIcon(right - 94, window.bottom - 15, kRangeIcon, true);
    }
    canvas.DrawText(right - 30, baseline, range, kTextRight | kTextBaseline);
    canvas.SelectFont(kUnitFont);
    canvas.DrawText(right - 26, baseline, unit, kTextBaseline);
  }
  canvas.DrawBox(field, kBoxSunkenThin);
  if (!showsPosition) return;
  canvas.SetClipRect(field);
  canvas.SelectFont(kPositionFont);
  canvas.DrawText(window.left + 8, baseline, position, kTextBaseline);
  canvas.SetClipRect(window);
}
