#include "map/database/station_symbols.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/geo/integer_maths.h"
#include "core/geo/rounding.h"
#include "core/geo/view_transform.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "graphics/canvas.h"
#include "map/database/render/upright.h"
#include "nav/gps/position_report.h"

namespace {

constexpr int kNumberFont = 2, kUnitFont = 32;
constexpr int kRisingGaugeIcon = 1, kFallingGaugeIcon = 2;

/** About its middle, head up: the head, then the shaft. */
using tArrow = std::array<tScreenPoint, 7>;
constexpr tArrow kArrow = {
    {{-12, -12}, {0, -34}, {12, -12}, {8, -12}, {8, 24}, {-8, 24}, {-8, -12}}};

tString ShortNumber(double value) { return LevelText(value, std::abs(value) < 10 ? 1 : 0); }

void DrawLevelBar(tCanvas& canvas, tScreenPoint at, const tTideGauge& gauge) {
  constexpr int kHeight = 23;
  int filled = 0;
  if (gauge.high && gauge.low && *gauge.high > *gauge.low) {
    const float part = (*gauge.now - *gauge.low) / (*gauge.high - *gauge.low);
    filled = std::min(RoundToInt32(std::clamp(part, 0.0f, 1.0f) * kHeight), kHeight - 1);
  }
  const tRect bar{at.x - 8, at.y + 11 - filled, at.x - 6, at.y + 11};
  canvas.SetColor(kSlotFill, gauge.isFalling ? kLightRed : kLightBlue);
  canvas.DrawBox(bar);
  canvas.SetColor(kSlotLine, kBlack);
  canvas.DrawHLine(bar.left, bar.top, bar.right);
}

tArrow TurnedArrow(tScreenPoint at, int degrees) {
  const int cosine = CosDeg16(degrees), sine = SinDeg16(degrees);
  const auto half = [](int v) { return v >= 0 ? -0x8000 : 0x8000; };
  tArrow arrow = kArrow;
  for (tScreenPoint& p : arrow) {
    p = at + tScreenPoint((p.x * cosine - p.y * sine + half(p.x)) >> 16,
                          (p.y * cosine + p.x * sine + half(p.y)) >> 16);
  }
  return arrow;
}

void DrawEdges(tCanvas& canvas, const tArrow& arrow, int width) {
  canvas.SetLineScale(width);
  for (std::size_t i = 0; i < arrow.size(); ++i) {
    canvas.DrawLine(arrow[i], arrow[(i + 1) % arrow.size()], kLineWide);
  }
}

bool IsWithin(const tViewTransform& view, tScreenPoint pixel, int marginX, int marginY) {
  return pixel.x >= -marginX && pixel.x <= view.screenSize.x + marginX && pixel.y >= -marginY &&
         pixel.y <= view.screenSize.y + marginY;
}

}  // namespace

bool DrawTideGauge(tCanvas& canvas, tScreenPoint at, const tTideGauge& gauge, bool outlined) {
  if (!gauge.now || (!gauge.high && !gauge.low)) return false;
  const tMeasure unit = kUnitSettings.Load().Depth();
  const double height = unit.Shown(*gauge.now * kFeetPerMetre);
  canvas.PushState();
  canvas.SelectIconSet(kMapIconSet);
  canvas.SetLogicalColor(kSlotIconOutline, kColourHighlight);
  canvas.DrawIcon(at, gauge.isFalling ? kFallingGaugeIcon : kRisingGaugeIcon, true, outlined);
  canvas.SetColor(kSlotText, kBlack);
  if (height > -100 && height < 1000) {
    canvas.SelectFont(kNumberFont);
    canvas.DrawText(at + tScreenPoint(height >= 200 ? 5 : 4, 2), ShortNumber(height), kTextOnPoint);
  }
  canvas.SelectFont(kUnitFont);
  canvas.DrawText(at + tScreenPoint(5, 8), Tr(unit.name), kTextCentred);
  DrawLevelBar(canvas, at, gauge);
  canvas.PopState();
  return true;
}

void DrawCurrentArrow(tCanvas& canvas, const tViewTransform& view, tScreenPoint at,
                      const tCurrentArrow& current, bool outlined) {
  if (current.direction > 360) {
    canvas.SelectIconSet(kMapIconSet);
    return canvas.DrawIcon(at, kCurrentStationIcon, true, outlined);
  }
  const int degrees = TruncateToInt32(current.direction - view.rotation) % 360;
  const tArrow arrow = TurnedArrow(at, degrees);
  canvas.PushState();
  if (outlined) {
    canvas.SetLogicalColor(kSlotLine, kColourHighlight);
    DrawEdges(canvas, arrow, 9);
  }
  canvas.SetColor(kSlotLine, kWhite);
  DrawEdges(canvas, arrow, 5);
  canvas.SetColor(kSlotFill, kWhite);
  for (const auto [a, b, c] : {std::array{0, 1, 2}, {3, 4, 5}, {3, 5, 6}}) {
    canvas.FillTriangle(std::array{arrow[a], arrow[b], arrow[c]});
  }
  const tMeasure unit = kUnitSettings.Load().Speed();
  if (const double speed = std::abs(unit.Shown(current.knots)); speed < 100) {
    canvas.SelectFont(kNumberFont);
    canvas.SetColor(kSlotText, kBlack);
    canvas.SetColor(kSlotTextOutline, kWhite);
    canvas.DrawText(at + tScreenPoint(0, 1), ShortNumber(speed) + " " + Tr(unit.name),
                    kTextOnPoint | kTextOutlined, Upright(90 - degrees));
  }
  canvas.SetColor(kSlotLine, kLightBlue);
  DrawEdges(canvas, arrow, 3);
  canvas.PopState();
}

bool IsInSymbolMargin(const tViewTransform& view, tScreenPoint pixel) {
  return IsWithin(view, pixel, 52, 52);
}

bool IsInLabelMargin(const tViewTransform& view, tScreenPoint pixel) {
  return IsWithin(view, pixel, 34, 35);
}
