#include "pages/map/position_arrow.h"

#include <array>
#include <cmath>

#include "core/geo/integer_maths.h"
#include "core/text/string.h"
#include "services/eventgen/event_generator.h"

namespace {

/** Tip, right wing, notch, left wing. */
using tShape = std::array<tScreenPoint, 4>;
constexpr tShape kArrow{{{0, -13}, {10, 8}, {0, 4}, {-10, 8}}};

int Steadied(int degrees) {
  constexpr int kStillUpright = 4;
  return std::abs(std::remainder(degrees, 360)) <= kStillUpright ? 0 : degrees;
}

void Draw(tCanvas& canvas, const tShape& shape, int degrees, tScreenPoint at) {
  const std::array<tScreenPoint, 3> halves[] = {{shape[0], shape[1], shape[2]},
                                                {shape[2], shape[3], shape[0]}};
  canvas.PushState();
  canvas.SetLogicalColor(kSlotFill, kColourMapText);
  canvas.SetLogicalColor(kSlotLine, kColourMapText);
  canvas.SetLogicalColor(kSlotBevelOuterLight, kColourMapTextOutline);
  // Two pixels wide, or a dark boat were lost on the dark picture of a satellite.
  constexpr tScreenPoint kRim[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
  for (const tScreenPoint aside : kRim) {
    for (const auto& half : halves) canvas.FillTriangle(half, kTriangleRimmed, degrees, at + aside);
  }
  for (const auto& half : halves) canvas.FillTriangle(half, kTriangleOutlined, degrees, at);
  canvas.PopState();
}

}  // namespace

void DrawPositionArrow(tCanvas& canvas, tScreenPoint at, int degrees) {
  Draw(canvas, kArrow, Steadied(degrees), at);
}

void DrawPositionArrow(tCanvas& canvas, const tMapFrame& frame, tScreenPoint at, int degrees) {
  if (!frame.view.perspective) return DrawPositionArrow(canvas, at, degrees);
  constexpr int kTwoThirds = 65536 * 3 / 2;  // the tilt enlarges what is near
  const int cosine = CosDeg16(Steadied(degrees)), sine = SinDeg16(Steadied(degrees));
  const tScreenPoint flat = frame.ToPicture(at);
  tShape shape = kArrow;
  for (tScreenPoint& p : shape) {
    const auto tilted = frame.FromPicture({flat.x + (p.x * cosine - p.y * sine) / kTwoThirds,
                                           flat.y + (p.x * sine + p.y * cosine) / kTwoThirds});
    if (!tilted) return;
    p = *tilted;
  }
  Draw(canvas, shape, 0, {});
}

void DrawDoubt(tCanvas& canvas, tScreenPoint at) {
  constexpr int kFont = 13;
  if (!EventGenerator().listeners.BlinkPhase()) return;
  canvas.SetLogicalColor(kSlotText, kColourMapText);
  canvas.SetLogicalColor(kSlotTextOutline, kColourMapTextOutline);
  canvas.SelectFont(kFont);
  canvas.DrawText(at, "?", kTextOutlined | kTextOnPoint);
}
