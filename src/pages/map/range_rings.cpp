#include "pages/map/range_rings.h"

#include <cmath>

#include "core/lengths.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"

tRangeRings::tRangeRings(double rangeMetres, const tMapWording& wording) {
  const double step = rangeMetres / kMetresPerNauticalMile / static_cast<double>(labels.size());
  const bool isShort = wording.IsShort(step);
  const tMeasure& measure = isShort ? wording.units.ShortDistance() : wording.units.Distance();
  const double tenths = 10 * measure.Shown(step);
  const bool isWholeTenth = tenths >= 10 && std::abs(tenths - std::round(tenths)) < 0.01;
  const int decimals = isShort ? 0 : isWholeTenth ? 1 : 2;
  for (int i = 0; i < std::ssize(labels); ++i) {
    labels[i] = DecimalText(measure.Shown((i + 1) * step), decimals);
  }
  unit = Tr(measure.name);
}

void tRangeRings::Draw(tCanvas& canvas, const tRect& area, tScreenPoint centre) const {
  constexpr int kFont = 12, kInside = 2, kOffCorner = 5;
  canvas.SetLogicalColor(kSlotLine, kColourRangeRing);
  canvas.SetLogicalColor(kSlotText, kColourRangeRing);
  canvas.SelectFont(kFont);
  int radius = 0;
  for (const tString& label : labels) {
    radius += area.Width() / static_cast<int>(labels.size());
    const int inside = radius - kInside;
    canvas.DrawCircle(centre.x, centre.y, radius);
    canvas.DrawText(centre.x, centre.y - radius, label, kTextCentred);
    canvas.DrawText(centre.x, centre.y + inside, label, kTextCentred | kTextBaseline);
    canvas.DrawText(centre.x - inside, centre.y, label, kTextMiddle);
    canvas.DrawText(centre.x + inside, centre.y, label, kTextMiddle | kTextRight);
  }
  canvas.DrawText(area.right - kOffCorner, area.bottom - kOffCorner, unit,
                  kTextRight | kTextBaseline);
}
