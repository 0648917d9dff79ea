#include "instruments/gauges/dial_face.h"

#include <cmath>

#include "graphics/canvas.h"
#include "instruments/gauges/dial_design.h"
#include "instruments/gauges/dial_pen.h"
#include "instruments/gauges/dial_scale.h"

namespace {

/** Normal, minor and major, of the lower zones as of the upper ones. */
constexpr int kZoneColours[] = {kColourTemperature2, kColourHintGround, kColourCourse};

void DrawCounterWindow(tCanvas& canvas, const tDialDesign& dial) {
  const int radius = dial.bezelRadius - 2, halfHeight = dial.bezelRadius / 2;
  if (radius <= halfHeight) return;
  const auto halfWidth = static_cast<int>(std::sqrt(radius * radius - halfHeight * halfHeight));
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawBox(dial.centre.x - halfWidth, dial.centre.y - halfHeight, dial.centre.x + halfWidth,
                 dial.centre.y + halfHeight, kBoxSunken);
}

void DrawBezel(tCanvas& canvas, const tDialPen& pen, const tDialDesign& dial) {
  if (dial.hasImage) {
    const tPixmap picture = dial.image.Picture();
    return canvas.DrawPixmapScaled(tRect::At({0, 0}, dial.size), tRect::At({0, 0}, picture.Size()),
                                   picture);
  }
  const bool isCounter = dial.info.dialstyle == tDialStyle::Counter;
  const double edge = dial.faceRadius < 60 ? 1 : 2;
  const double outer = dial.faceRadius - 0.5, inner = dial.bezelRadius;
  if (isCounter || dial.info.transparency <= 0) {
    pen.Ring(0, inner + 1, isCounter ? kColourWindow : dial.Colours().face);
  }
  pen.Ring(inner, outer, dial.Colours().bezelEdge);
  pen.Ring(inner + edge, outer - edge, dial.Colours().bezel);
  if (isCounter) DrawCounterWindow(canvas, dial);
}

void DrawZones(const tDialPen& pen, const tDialDesign& dial) {
  const tDialScale scale(dial.info);
  for (int i = 0; i < kZones; ++i) {
    const tGaugeZone& zone = dial.info.zones[i];
    const int start = std::max(zone.start, dial.info.minValue);
    const int end = std::min(zone.end, dial.info.maxValue);
    if (!zone.shown || start >= end) continue;
    pen.Sector(dial.minorTickRadius, dial.OuterRadius(), scale.AngleOf(start), scale.AngleOf(end),
               kZoneColours[i % std::size(kZoneColours)]);
  }
}

int TextFlags(const tDialDesign& dial) {
  return kTextOnPoint | (dial.IsSeeThrough() ? kTextOutlined : 0);
}

void DrawTicks(tCanvas& canvas, const tDialPen& pen, const tDialDesign& dial) {
  const double width = std::clamp(dial.faceRadius / 90.0, 0.7, 3.0);
  const int outer = dial.OuterRadius();
  canvas.SelectFont(dial.labelFont);
  for (const tDialTick& tick : tDialScale(dial.info).Ticks()) {
    if (!tick.isMajor) {
      pen.Spoke(tick.degrees, dial.minorTickRadius, outer, width, dial.Colours().tick);
      continue;
    }
    pen.Spoke(tick.degrees, dial.majorTickRadius, outer, 4 * width, dial.Colours().majorTick);
    pen.Spoke(tick.degrees, dial.majorTickRadius, outer, 2 * width, dial.Colours().tick);
    canvas.DrawText(pen.PixelAt(tick.degrees, dial.LabelRadius(tick)), tick.label, TextFlags(dial));
  }
}

}  // namespace

void DrawDialFace(tCanvas& canvas, const tDialDesign& dial) {
  const tDialPen pen(canvas, dial.centre.x - 0.5, dial.centre.y - 0.5);
  if (dial.info.showbezel) DrawBezel(canvas, pen, dial);

  canvas.SetLogicalColor(kSlotText, dial.Colours().text);
  canvas.SetLogicalColor(kSlotTextOutline, dial.Colours().textEdge);
  const bool hasNeedle = dial.info.dialstyle != tDialStyle::Counter;
  if (hasNeedle && dial.info.showticks && dial.info.minValue < dial.info.maxValue) {
    DrawZones(pen, dial);
    DrawTicks(canvas, pen, dial);
  }
  for (const tDialDesign::tLine& line : dial.lines) {
    canvas.SelectFont(line.font);
    canvas.DrawText(line.middle, line.text, TextFlags(dial));
  }
}
