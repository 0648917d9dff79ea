#pragma once

#include <utility>

#include "services/audio/tone_synth.h"

/** Reads a sound in the order in which it is heard, repeats included. */
class tSoundReader {
 public:
  explicit tSoundReader(tVariantList sound) : sound(std::move(sound)) {}

  /** Puts the next tone or rest into the samples, in place of what they held. False at the end. */
  bool Next(tToneSynth& synth, tToneSynth::tSamples& samples);

 private:
  void OnRepeat(int count);

  tVariantList sound;
  std::size_t next = 0;
  std::size_t loopStart = 0;
  bool isLoopHeard = false;
  int playsLeft = 0;  // of the loop; 0 before its end is reached
  bool isOver = false;
};
