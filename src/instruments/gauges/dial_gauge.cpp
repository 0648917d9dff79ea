#include "instruments/gauges/dial_gauge.h"

#include <cmath>

#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "instruments/gauges/card_roots.h"
#include "instruments/gauges/dial_face.h"
#include "instruments/gauges/dial_pen.h"
#include "instruments/gauges/dial_scale.h"
#include "services/eventgen/event_generator.h"

namespace {

constexpr int kSecondHand = 2;
constexpr int kCounterDigits = 7;
constexpr int kBoxGap = 3;

/** The corners, clockwise; `half` is half the width at the pivot. */
std::vector<tDialPen::tSpot> NeedleShape(tNeedle type, double length, double half) {
  switch (type) {
    case tNeedle::Beveled:
      return {{0, -half}, {0.9 * length, -half}, {length, 0}, {0.9 * length, half}, {0, half}};
    case tNeedle::Big:
      return {{5 * half, -half},      {7 * half, 0},          {5 * half, half},
              {-2 * half, half},      {-3 * half, 2 * half},  {-4 * half, 2 * half},
              {-4 * half, -2 * half}, {-3 * half, -2 * half}, {-2 * half, -half}};
    default:
      return {{0, -half}, {length, 0}, {0, half}};
  }
}

/** The row of boxes, each `cell` large, light on dark. */
void DrawCells(tCanvas& canvas, int x, int top, const tString& text, int font, int ink,
               int ground) {
  const tSize cell = tGraphics::GetTextExtent(font, "0");
  int left = x - (text.Length() * (cell.width + kBoxGap) - kBoxGap) / 2;
  canvas.PushState();
  canvas.SelectFont(font);
  canvas.SetLogicalColor(kSlotText, ink);
  canvas.SetLogicalColor(kSlotFill, ground);
  for (const tUnit character : text) {
    canvas.DrawBox(left - 1, top - 1, left + cell.width, top + cell.height);
    canvas.DrawText(left + cell.width / 2, top + cell.height / 2, tString(character), kTextOnPoint);
    left += cell.width + kBoxGap;
  }
  canvas.PopState();
}

}  // namespace

void tDialGauge::SetDialInfo(const tDialInfo& info, tSize size, int font) {
  // A picture that is missing may come with a card, also in the first moments after the start.
  const bool lacksImage = !info.imagename.IsEmpty() && !(design && design->hasImage);
  const std::size_t cards = lacksImage ? CardRoots().size() : order.cards;
  if (design && order.info == info && order.size == size && order.font == font &&
      order.cards == cards) {
    return;
  }
  order = {info, size, font, cards};
  design.emplace(info, size, font);
  faceLook.reset();
}

void tDialGauge::SetValue(std::optional<double> value, int needle) {
  if (value && !std::isfinite(*value)) value.reset();
  values.at(static_cast<std::size_t>(needle)) = value;
}

void tDialGauge::Paint(tCanvas& canvas, tScreenPoint corner, bool isValid) {
  if (!design) return;
  if (faceLook != tDisplay::LookChanges()) {
    faceLook = tDisplay::LookChanges();
    face = tCutOut(design->size, [this](tCanvas& blank) { DrawDialFace(blank, *design); });
  }

  const tRect clip = canvas.ClipRect();
  const tRect seen = clip.And(tRect::At(corner, design->size));
  if (seen.IsEmpty()) return;
  canvas.SetClipRect(seen);
  face.LayOver(canvas, corner);
  const bool showsValue = values[0] && (isValid || EventGenerator().listeners.BlinkPhase());
  if (showsValue && design->info.dialstyle == tDialStyle::Counter) {
    DrawCounter(canvas, corner + design->centre);
  } else if (showsValue) {
    const tScreenPoint pivot = corner + design->pivot;
    DrawNeedles(tDialPen(canvas, pivot.x - 0.5, pivot.y - 0.5));
  }
  canvas.SetClipRect(clip);
}

void tDialGauge::DrawNeedles(const tDialPen& pen) const {
  DrawNeedle(pen, 0, false);
  if (design->info.dialKind == tDialKind::Compass) DrawNeedle(pen, 1, true);
  if (design->info.dialKind == tDialKind::Clock) {
    DrawNeedle(pen, 1, false);
    DrawNeedle(pen, kSecondHand, false);
  }
  pen.Ring(0, design->hubRadius + 0.5, kColourPaper);
  pen.Ring(0, design->hubRadius - 0.5, kColourInk);
}

void tDialGauge::DrawNeedle(const tDialPen& pen, int needle, bool isTail) const {
  const tDialInfo& info = design->info;
  const double value = std::max<double>(
      std::min<double>(values[isTail ? 0 : needle].value_or(0), info.maxValue), info.minValue);
  const double degrees = tDialScale(info).AngleOf(value) + (isTail ? 180 : 0);
  const int length = design->needleLengths[needle];

  const auto type = static_cast<tNeedle>(info.needletype);
  if (type == tNeedle::Straight || needle == kSecondHand) {
    const double width = std::clamp(design->faceRadius / 40.0, 1.5, 5.0);
    return pen.Spoke(degrees, 0, length, width, design->Colours().text);
  }
  const double half = type == tNeedle::Big ? 1.5 * design->hubRadius - 2
                                           : design->hubRadius * (isTail ? 0.75 : 0.8);
  const auto shape = NeedleShape(type, length, half);
  pen.Shape(degrees, shape, isTail ? design->Colours().text : design->Colours().needle);
  pen.Outline(degrees, shape, half < 4 ? 0.6 : 1, design->Colours().needleEdge);
}

/** As many of the last digits as find room in the window. */
void tDialGauge::DrawCounter(tCanvas& canvas, tScreenPoint middle) const {
  const tString digits = FormatDoubleString(values[0].value_or(0), kCounterDigits, 0, '0');
  const tSize cell = tGraphics::GetTextExtent(design->labelFont, "0");
  const int room = 2 * (design->size.width / 2 - design->size.width / 10);
  const int count = std::min((room + kBoxGap - 1) / (cell.width + kBoxGap), digits.Length());
  if (count <= 0) return;
  DrawCells(canvas, middle.x, middle.y - cell.height / 2,
            digits.Mid(digits.Length() - count, digits.Length() - 1), design->labelFont,
            kColourWindow, kColourText);
}

void DrawBoxedCharacters(tCanvas& canvas, int x, int top, const tString& text, int font) {
  DrawCells(canvas, x, top, text, font, tDisplay::IsNight() ? kColourText : kColourPaper,
            kColourInk);
}
