#include "host/wave_output.h"

#include <algorithm>

#include "host/clock.h"

namespace host {

namespace {
WaveOutput silence;
WaveOutput* theOutput = &silence;
}  // namespace

void WaveOutput::Play(std::span<const std::int16_t> samples, int framesPerSecond) {
  const auto frames = static_cast<std::int64_t>(samples.size() / 2);
  const std::int64_t ms = (frames * 1000 + framesPerSecond - 1) / framesPerSecond;
  endMs = std::max(endMs, TheClock().Milliseconds()) + ms;
}

void WaveOutput::Stop() { endMs = 0; }

int WaveOutput::MsLeft() {
  return static_cast<int>(std::max<std::int64_t>(endMs - TheClock().Milliseconds(), 0));
}

void WaveOutput::FadeOut(std::vector<std::int16_t>& samples, int framesPerSecond) {
  constexpr int kFadesInSecond = 200;
  const auto frames = static_cast<int>(samples.size() / 2);
  const int length = std::min(frames, framesPerSecond / kFadesInSecond);
  samples.resize(static_cast<std::size_t>(length) * 2);
  for (int i = 0; i < 2 * length; ++i) {
    auto& sample = samples[static_cast<std::size_t>(i)];
    sample = static_cast<std::int16_t>(sample * (length - i / 2) / length);
  }
}

WaveOutput& TheWaveOutput() { return *theOutput; }

void SetWaveOutput(WaveOutput* output) { theOutput = output ? output : &silence; }

}  // namespace host
