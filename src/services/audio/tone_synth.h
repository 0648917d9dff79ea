#pragma once

#include <cstdint>
#include <vector>

#include "services/audio/variant_list.h"

/** Makes samples of tones: frames of left and right, 8000 a second, in whole blocks of 20 ms. What
 *  sounded before fades under the beginning of the next tone, so that nothing clicks. */
class tToneSynth {
 public:
  static constexpr int kFramesPerSecond = 8000;
  using tSamples = std::vector<std::int16_t>;

  /** For the tones that follow. */
  void SetEnvelope(const tEnvelopeItem& envelope) { shape = envelope; }
  /** 1024 is full. */
  void SetVolume(int level) { volume = level; }

  /** Appends to the samples. A tone is cut after 1250 ms. */
  void Add(const tToneItem& tone, tSamples& samples);
  void Add(const tSweepItem& sweep, tSamples& samples);
  /** The last tone dies away. Nothing when it has already. */
  void Finish(tSamples& samples);
  /** Nothing of it is heard any more. */
  void Forget() { voice = {}; }

 private:
  struct tVoice {
    double frequency = 0;
    double turn = 0;  // of the wave, 0 to 1
    double level = 0;

    double Next();
  };

  double LevelAt(double ms) const;
  int SoundingMs(int duration) const;
  void Fade(int ms, tSamples& samples);

  tEnvelopeItem shape;
  int volume = 1024;
  tVoice voice;
};
