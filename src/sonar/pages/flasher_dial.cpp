#include "sonar/pages/flasher_dial.h"

#include <algorithm>

#include "core/geo/angle.h"
#include "core/geo/rounding.h"
#include "core/kernel_lock.h"
#include "core/text/number_text.h"
#include "graphics/graphics.h"

namespace {

constexpr int kQuarter = 254;  // samples
constexpr int kRingSamples = 4 * kQuarter + 1;

constexpr int kTickLength = 16;
constexpr int kSmallestInner = 24;
constexpr int kInnerForNumbers = 70;
constexpr int kNumberFont = 19;
constexpr int kLargeNumberFont = 22;
constexpr int kLargestDepthFont = 26;
constexpr int kLabelFont = 10;

/** The water above the bottom takes this part of the way round, and reaches so many of the user's
 *  units up from the bottom, and into it. */
constexpr double kMagnifiedFrom = 96 / 184.0;
constexpr double kMagnifiedTo = 178 / 184.0;
constexpr int kAboveBottom = 6;
constexpr int kIntoBottom = 1;

/** Under a hole in the ice the cone is narrow, and all that is near seems too strong. */
void WeakenNearEchoes(tSonarPing& ping) {
  constexpr double kNear = 20;  // feet
  const double samplesPerFoot = kPingSamples / (ping.lowerLimit - ping.upperLimit);
  const int end = std::min(RoundToInt32((kNear - ping.upperLimit) * samplesPerFoot), kPingSamples);
  const int most = 64 - RoundToInt32(ping.upperLimit * 64 / kNear);
  for (int i = 0; i < end; ++i) {
    ping.samples[i] =
        static_cast<std::uint8_t>(std::max(ping.samples[i] - most * (end - i) / end, 0));
  }
}

/** Colours a piece of the ring with the echoes between two depths. */
void PaintArc(tLastPing& last, const tDepthSpan& depths, std::span<std::uint8_t> arc) {
  const tSonarPing& ping = last.ping;
  const tDepthSpan all{ping.upperLimit, ping.lowerLimit};
  PlaceSamples(ping.samples, all, arc, depths);
  const double stretch = static_cast<double>(arc.size()) / depths.Height();
  const double bottom = all.upper + all.Height() * static_cast<double>(ping.bottom) / kPingSamples;
  last.colours.Paint(
      arc,
      {.threshold = last.threshold,
       .bottom = ping.bottom > 0 ? std::max(RoundToInt32((bottom - depths.upper) * stretch), 1) : 0,
       .pixelsPerSample = static_cast<double>(kRingSamples) / kPingSamples / 2},
      arc);
}

/** The last one that was measured, if there was one. */
tString DepthText(const tReading& depth) {
  if (!depth.isValid && depth.value == 0) return "---";
  return FormatDoubleFitted(depth.value, depth.value < 999.5 ? 3 : depth.value < 9999.5 ? 4 : 5, 1);
}

}  // namespace

void tFlasherDial::LayOut(const tRect& panel) {
  centre = {(panel.left + panel.right + 1) / 2, (panel.top + panel.bottom + 1) / 2};
  const int radius = std::min(panel.Width(), panel.Height()) / 2 - 16;
  if (radius == outer) return;
  outer = radius;
  inner = outer * 3 / 4;
  if (inner < kSmallestInner) return;

  // The number leaves the scale's own their room.
  const int room =
      inner < kInnerForNumbers ? inner * 3 / 2 - 4 : std::min(inner * 3 / 2 - 4, 2 * inner - 100);
  depthFont = tGraphics::FitText(kLargestDepthFont, "00.0", room);
  quarter.assign((outer + 1) * (outer + 1), kNoColour);
  for (int up = 0; up <= outer; ++up) {
    KernelSafePoint();
    for (int right = 0; right <= outer; ++right) {
      const int square = up * up + right * right;
      if (square < (inner - 1) * (inner - 1) || square > outer * outer) continue;
      quarter[(outer - up) * (outer + 1) + right] =
          static_cast<std::uint8_t>(RoundToInt32(std::atan2(right, up) / kHalfPi * kQuarter));
    }
  }
}

tScreenPoint tFlasherDial::At(double turn, int radius) const {
  return centre + tScreenPoint(RoundToInt32(radius * std::sin(turn * kTwoPi)),
                               -RoundToInt32(radius * std::cos(turn * kTwoPi)));
}

void tFlasherDial::DrawEchoes(tCanvas& canvas, const tOrder& order) {
  if (order.kind == kIceFlasherDisplay) WeakenNearEchoes(last.ping);
  const auto between = [&](double top, double bottom) {
    return tDepthSpan{static_cast<float>(order.scale.Feet(top)),
                      static_cast<float>(order.scale.Feet(bottom))};
  };
  std::vector<std::uint8_t> ring(kRingSamples,
                                 static_cast<std::uint8_t>(last.colours.Background()));
  PaintArc(last, between(order.scale.top, order.scale.Bottom()),
           std::span(ring).first(order.magnifiesBottom ? kRingSamples / 2 + 1 : kRingSamples));
  if (order.magnifiesBottom && order.depth.isValid) {
    const std::span arc(&ring[RoundToInt32(kMagnifiedFrom * kRingSamples)],
                        &ring[RoundToInt32(kMagnifiedTo * kRingSamples)]);
    PaintArc(last, between(order.depth.value - kAboveBottom, order.depth.value + kIntoBottom), arc);
    std::ranges::reverse(arc);  // on the left of the dial, up is up
  }
  canvas.DrawRing(centre.x, centre.y, quarter, outer + 1, outer + 1, ring, kRingSamples - 1);
}

void tFlasherDial::DrawMarker(tCanvas& canvas, double turn) const {
  canvas.SetLogicalColor(kSlotFill, kColourText);
  canvas.DrawLine(At(turn, inner), At(turn, outer), kLine3);
  for (const int radius : {inner, outer}) {
    canvas.DrawCircle(At(turn, radius).x, At(turn, radius).y, 5, kDisc);
  }
}

void tFlasherDial::DrawTick(tCanvas& canvas, double turn, const tString& label, int font) const {
  const int length = std::min(label.IsEmpty() ? kTickLength * 2 / 3 : kTickLength, inner / 8);
  canvas.DrawLine(At(turn, inner - length), At(turn, inner), label.IsEmpty() ? kLine1 : kLine2);
  if (label.IsEmpty() || inner < kInnerForNumbers) return;
  const tSize size = tGraphics::GetTextExtent(font, label);
  const double reach = std::abs(std::sin(turn * kTwoPi)) * size.width +
                       std::abs(std::cos(turn * kTwoPi)) * size.height;
  canvas.SelectFont(font);
  canvas.DrawText(At(turn, inner - length - 3 - RoundToInt32(reach / 2)), label,
                  kTextOnPoint | kTextOutlined);
}

void tFlasherDial::DrawScale(tCanvas& canvas, const tOrder& order) const {
  const tDepthScale& scale = order.scale;
  const double round = order.magnifiesBottom ? 2 * scale.span : scale.span;
  const tTicks ticks = tTicks::Apart(round / 12);
  ticks.ForEach(scale.top, scale.Bottom(), [&](double depth, bool isMajor) {
    const double turn = (depth - scale.top) / round;
    const bool hasRoom = std::min(turn, 1 - turn) * inner > 7;
    DrawTick(canvas, turn, isMajor && hasRoom ? ticks.Label(depth) : tString(), kNumberFont);
  });
  DrawTick(canvas, 0, LimitText(scale.top), kLargeNumberFont);
  if (!order.magnifiesBottom) return;

  DrawTick(canvas, 0.5, LimitText(scale.Bottom()), kLargeNumberFont);
  const double unit = (kMagnifiedTo - kMagnifiedFrom) / (kAboveBottom + kIntoBottom);
  for (int halves = 0; halves <= 2 * kAboveBottom; ++halves) {
    DrawTick(canvas, kMagnifiedFrom + (kIntoBottom + halves / 2.0) * unit,
             halves % 2 == 0 ? IntText(halves / 2) : tString(), kNumberFont);
  }
}

void tFlasherDial::Draw(tCanvas& canvas, const tOrder& order, const tSonarRange& range) {
  canvas.SetClipRect(order.panel);
  canvas.SetLogicalColor(kSlotFill, kColourPanel);
  canvas.DrawBox(order.panel, kBoxSunken);
  canvas.SetRestingColours();
  LayOut(order.panel);
  if (inner < kSmallestInner) return;

  canvas.DrawCircle(centre.x, centre.y, inner, kDisc);
  if (last.Fetch(order.frequency, order.kind, range)) DrawEchoes(canvas, order);
  canvas.SetLogicalColor(kSlotLine, kColourText);
  canvas.DrawCircle(centre.x, centre.y, outer + 10, kCircle1);
  canvas.DrawCircle(centre.x, centre.y, outer + 1, kCircle2);
  canvas.DrawCircle(centre.x, centre.y, inner, kCircle2);
  canvas.SetLogicalColor(kSlotTextOutline, kColourWindow);
  DrawScale(canvas, order);

  const double part = (order.depth.value - order.scale.top) / order.scale.span;
  if (order.depth.isValid && part >= 0 && part < 1) {
    DrawMarker(canvas, order.magnifiesBottom ? part / 2 : part);
  }
  canvas.SelectFont(depthFont);
  if (order.showsNumber) canvas.DrawText(centre, DepthText(order.depth), kTextOnPoint);
  canvas.SelectFont(kLabelFont);
  canvas.DrawText(centre.x, centre.y + tGraphics::GetFontMetrics(depthFont).height / 2 + 4,
                  order.frequencyLabel, kTextCentred);
  canvas.SetRestingColours();
}
