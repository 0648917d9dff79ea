#include "dialogs/service/factory/echo_scope.h"

#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/sonar_member.h"
#include "sonar/sonar_manager.h"

namespace {

constexpr tRect kPlot{2, 23, 797, 597};
constexpr int kGridPitch = 20;
constexpr int kScalePitch = 132;
constexpr double kFeetPerColumn = 0.07537688;
/** Up to here the transducer still rings. */
constexpr int kRingingColumns = 48;
constexpr int kNoiseLevel = 5;

std::vector<std::uint8_t> LastPing(tFrequency frequency) {
  const auto guard = Guard();
  return (frequency == k50kHz ? SonarMember().ping50kHz : SonarMember().ping200kHz).samples;
}

void DrawGrid(tCanvas& canvas) {
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawBox(kPlot);
  canvas.SetLogicalColor(kSlotLine, kColourSeparator);
  for (int x = kGridPitch; x < kPlot.right; x += kGridPitch) {
    canvas.DrawVLine(x, kPlot.top, kPlot.bottom);
  }
  for (int y = 2 * kGridPitch; y < kPlot.bottom; y += kGridPitch) {
    canvas.DrawHLine(kPlot.left, y, kPlot.right);
  }
}

}  // namespace

void tEchoScope::Draw(tCanvas& canvas, tFrequency frequency) {
  canvas.PushState();
  DrawGrid(canvas);
  DrawEchoes(canvas, LastPing(frequency));

  canvas.SelectFont(12);
  for (int column = 0; column < kPlot.Width() - kGridPitch; column += kScalePitch) {
    canvas.DrawText(kPlot.left + column, kPlot.top, DecimalText(column * kFeetPerColumn, 0),
                    kTextOnGround);
  }
  const tSonarSight sonar = Sonar().Look(frequency);
  const auto& gain = sonar.channel.gain;
  canvas.DrawText(200, 150, "Echo: " + IntText(echoes.Average()), kTextOnGround);
  canvas.DrawText(200, 170, "Noise: " + DecimalText(gain.noiseAverage.AverageValue(), 2),
                  kTextOnGround);
  canvas.DrawText(200, 190, "Max Noise: " + IntText(gain.peakNoise), kTextOnGround);
  canvas.PopState();
}

void tEchoScope::DrawEchoes(tCanvas& canvas, std::span<const std::uint8_t> samples) {
  if (samples.empty()) return;
  canvas.SetLogicalColor(kSlotLine, kColourText);
  for (int column = 0; column < kPlot.Width(); ++column) {
    const int sample = samples[samples.size() * column / kPlot.Width()];
    if (column > kRingingColumns && sample > kNoiseLevel) echoes.Add(sample);
    const int height = kPlot.Height() * std::min(2 * sample, 255) / 256;
    canvas.DrawVLine(kPlot.left + column, kPlot.bottom - height, kPlot.bottom);
  }
}
