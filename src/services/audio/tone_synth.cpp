#include "services/audio/tone_synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr int kBlockMs = 20;
constexpr int kLongestMs = 1250;
constexpr int kFramesPerMs = tToneSynth::kFramesPerSecond / 1000;
/** In which one tone takes the place of another. */
constexpr int kJoinFrames = 5 * kFramesPerMs;
constexpr double kFullLevel = 1024;
/** Of a sample at full level: half of what fits. */
constexpr double kFullSample = 16368;

int Blocks(int ms) { return (ms + kBlockMs - 1) / kBlockMs * kBlockMs; }

void Put(double value, tToneSynth::tSamples& samples) {
  const double sample = std::clamp(value / kFullLevel * kFullSample, -32767.0, 32767.0);
  samples.insert(samples.end(), 2, static_cast<std::int16_t>(std::lround(sample)));
}

}  // namespace

double tToneSynth::tVoice::Next() {
  const double value = level * std::sin(2 * std::numbers::pi * turn);
  turn += frequency / kFramesPerSecond;
  turn -= std::floor(turn);
  return value;
}

double tToneSynth::LevelAt(double ms) const {
  const double sinceAttack = ms - shape.attack;
  double level = shape.sustain;
  if (sinceAttack < 0) {
    level = shape.peak * ms / shape.attack;
  } else if (sinceAttack < shape.decay) {
    level = shape.peak + (shape.sustain - shape.peak) * sinceAttack / shape.decay;
  }
  return level * volume / kFullLevel;
}

/** Attack and decay are always heard, and a moment of what follows. */
int tToneSynth::SoundingMs(int duration) const {
  const int begun = Blocks(std::max(shape.attack + shape.decay, 0));
  return std::min(std::max(begun + kBlockMs, Blocks(duration)), kLongestMs);
}

void tToneSynth::Add(const tToneItem& tone, tSamples& samples) {
  if (tone.frequency == 0) return Fade(Blocks(tone.duration), samples);
  Add(tSweepItem{tone.frequency, tone.frequency, tone.duration}, samples);
}

void tToneSynth::Add(const tSweepItem& sweep, tSamples& samples) {
  if (sweep.duration <= 0) return;
  tVoice last = voice;  // whose wave the new one takes up
  const int frames = SoundingMs(sweep.duration) * kFramesPerMs;
  const int glide = sweep.duration * kFramesPerMs;
  for (int i = 0; i < frames; ++i) {
    voice.frequency = sweep.from + (sweep.to - sweep.from) * std::min(1.0, double(i) / glide);
    voice.level = LevelAt(double(i) / kFramesPerMs);
    const double share = std::min(1.0, double(i) / kJoinFrames);
    Put(voice.Next() * share + (share < 1 ? last.Next() * (1 - share) : 0), samples);
  }
}

void tToneSynth::Fade(int ms, tSamples& samples) {
  const double from = voice.level;
  const int length = std::max<int>(shape.release * kFramesPerMs, kJoinFrames);
  const int frames = std::min(ms, kLongestMs) * kFramesPerMs;
  for (int i = 0; i < frames; ++i) {
    voice.level = from * std::max(0.0, 1 - double(i) / length);
    Put(voice.Next(), samples);
  }
  if (frames >= length) Forget();
}

void tToneSynth::Finish(tSamples& samples) {
  if (voice.level > 0) Fade(Blocks(std::max<int>(shape.release, 1)), samples);
  Forget();
}
