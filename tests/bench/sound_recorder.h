#pragma once

#include <algorithm>
#include <fstream>
#include <string>
#include <vector>

#include "bench/task_bench.h"
#include "host/clock.h"
#include "host/wave_output.h"
#include "services/audio/pcm_block.h"
#include "services/audio/tone_synth.h"

/** Ears for tests: keeps what the unit plays, as it is heard on the clock that they turn. */
class tSoundRecorder : public host::WaveOutput {
 public:
  tSoundRecorder() {
    bench::Wait(0);  // from here on it is the tests' clock
    startMs = host::TheClock().Milliseconds();
    host::SetWaveOutput(this);
  }
  ~tSoundRecorder() override { host::SetWaveOutput(nullptr); }

  /** Forgets what has been heard so far, and keeps all from here on. */
  void Record() {
    DropHeard();
    isRecording = true;
  }
  /** Writes it as a ".wav" file; false when that fails. */
  bool Save(const std::string& path) {
    const std::size_t now = Now();
    samples.resize(std::max(samples.size(), now));
    std::ofstream file(path, std::ios::binary);
    const auto header = WriteWavHeader(kRate, 2, 16, static_cast<std::uint32_t>(now / 2));
    file.write(reinterpret_cast<const char*>(header.data()), header.size());
    file.write(reinterpret_cast<const char*>(samples.data()),
               static_cast<std::streamsize>(now * sizeof samples[0]));
    isRecording = false;
    return static_cast<bool>(file.flush());
  }

  void Play(std::span<const std::int16_t> sound, int) override {
    if (!isRecording) DropHeard();
    samples.resize(std::max(samples.size(), Now()));
    samples.insert(samples.end(), sound.begin(), sound.end());
  }
  void Stop() override {
    const std::size_t now = std::min(Now(), samples.size());
    std::vector<std::int16_t> rest(samples.begin() + static_cast<std::ptrdiff_t>(now),
                                   samples.end());
    FadeOut(rest, kRate);
    samples.resize(now);
    samples.insert(samples.end(), rest.begin(), rest.end());
  }
  int MsLeft() override {
    return samples.size() > Now() ? static_cast<int>((samples.size() - Now()) / kSamplesPerMs) : 0;
  }

 private:
  static constexpr int kRate = tToneSynth::kFramesPerSecond;
  static constexpr std::size_t kSamplesPerMs = 2 * kRate / 1000;

  /** Samples that have been heard. */
  std::size_t Now() const {
    return static_cast<std::size_t>(host::TheClock().Milliseconds() - startMs) * kSamplesPerMs;
  }
  void DropHeard() {
    const auto heard = static_cast<std::ptrdiff_t>(std::min(Now(), samples.size()));
    samples.erase(samples.begin(), samples.begin() + heard);
    startMs = host::TheClock().Milliseconds();
  }

  std::vector<std::int16_t> samples;  // from startMs on
  std::int64_t startMs = 0;
  bool isRecording = false;
};
