#include "map/database/render/line_pen.h"

#include "core/geo/rounding.h"

namespace {

using tStyle = tAT5LineStyleAttributes;

constexpr int kWidest = 400, kWidestThin = 4;

/** Scaled widths are odd, so that a road lies in the middle of its casing. */
int WidthInPixels(const tStyle& style, float metresPerPixel) {
  if (style.scaling == tStyle::kPixels || style.scaling > tStyle::kMetresNarrowed)
    return style.width;
  int width = RoundToInt32(std::min(style.width / metresPerPixel, 32767.0f));
  width = std::max<int>(width > 0 ? width | 1 : 0, style.minimumWidth);
  if (style.scaling == tStyle::kMetresInset && width >= 2 * style.inset) width -= 2 * style.inset;
  if (style.scaling == tStyle::kMetresNarrowed) {
    width = 2 * width / 3;
    if (width > 0 && width % 2 == 0) --width;
  }
  return width;
}

int CodeOf(const tStyle& style, int width) {
  switch (style.type) {
    case tStyle::kDotted:
      return std::min<int>(kLineDotted1 + width - 1, kLineDotted3);
    case tStyle::kWidePatterned:
      return kLineWidePatterned;
    case tStyle::kTicked:
      return kLineTicked;
    case tStyle::kDoubled:
      return kLineDoubled;
    default:
      if (width > kWidestThin) return style.isPatterned ? kLineWidePatterned : kLineWide;
      return (style.isPatterned ? kLinePatterned1 : kLine1) + width - 1;
  }
}

}  // namespace

tLinePen::tLinePen(const tStyle& style, const tViewTransform& view)
    : style(style),
      view(view),
      width(std::min(WidthInPixels(style, view.groundMetresPerPixel), kWidest)),
      code(CodeOf(style, width)),
      reach{-width, -width, view.screenSize.x - 1 + width, view.screenSize.y - 1 + width} {}

void tLinePen::SetLineStyle(tCanvas& canvas, tMapColours colours) const {
  const bool isDoubledByCanvas = code == kLineWidePatterned && style.type != tStyle::kWidePatterned;
  canvas.SetLineScale(isDoubledByCanvas ? width / 2 : width);
  if (style.type == tStyle::kDotted) canvas.SetLineExtent(width);
  if (style.isPatterned) {
    canvas.SetFillPattern(style.pattern, style.patternLength);
    canvas.SetColor(kSlotGap, colours(style.gapColour));
  }
  canvas.SetColor(kSlotLine, colours(style.colour));
}
