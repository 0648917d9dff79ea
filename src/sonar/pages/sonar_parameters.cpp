#include "sonar/pages/sonar_parameters.h"

#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "sonar/sonar_manager.h"

namespace {

struct tRow {
  const char* label;  // none leaves a line free
  double (*value)(const tSonarChannel& channel) = nullptr;
  int decimals = 0;
};

// clang-format off
constexpr tRow kRows[] = {
    {"BLen",              [](auto& c) -> double { return c.ping.pulseLength; }},
    {"RcvInt",            [](auto& c) -> double { return c.ping.pulseSecondWord; }},
    {"CCor",              [](auto& c) -> double { return c.ping.persistence; }},
    {"ChartDisc",         [](auto& c) -> double { return c.gain.pulseColumn; }},
    {"NoiseDisc",         [](auto& c) -> double { return c.gain.noiseClass; }},
    {"ChartLine",         [](auto& c) -> double { return c.gain.gainByte; }},
    {"DigLine",           [](auto& c) -> double { return c.bottom.BottomEcho().value_or(0); }},
    {"NoiseCount",        [](auto& c) -> double { return c.gain.noiseSum; }},
    {"CurrentNoiseCount", [](auto& c) -> double { return c.gain.noiseCount; }},
    {"NoiseAverage",      [](auto& c) -> double { return c.gain.noiseAverage.Average(); }},
    {"RS",                [](auto& c) -> double { return c.gain.automatic; }},
    {"SB",                [](auto& c) -> double { return c.sensitivities[kChartDisplay].offset; }},
    {nullptr},
    {"Solutions",         [](auto& c) -> double { return c.bottom.Candidates(); }},
    {"DigitalLL",         [](auto& c) -> double { return c.ping.rangeInUse; }, 2},
    {"LastValidDepth",    [](auto& c) -> double { return c.bottom.LastDepth(); }, 2},
    {"Confidence",        [](auto& c) -> double { return c.bottom.Confidence(); }},
    {"MaxNoiseValue",     [](auto& c) -> double { return c.gain.peakNoise; }},
    {"NoiseWindowLength", [](auto& c) -> double { return c.ping.sampleInterval; }},
};
// clang-format on

}  // namespace

void DrawSonarParameters(tCanvas& canvas, int left, int top) {
  const tSonarSight low = Sonar().Look(k50kHz), high = Sonar().Look(k200kHz);
  if (!low.settings.test.showsParameters) return;
  canvas.SelectFont(10);
  for (const tRow& row : kRows) {
    const auto text = [&](auto& sight) {
      return DecimalText(row.value(sight.channel), row.decimals);
    };
    if (row.label) {
      canvas.DrawText(left, top, tString(row.label) + " = " + text(low) + "," + text(high),
                      kTextOutlined);
    }
    top += 15;
  }
}
