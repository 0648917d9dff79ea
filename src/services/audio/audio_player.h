#pragma once

#include <optional>

#include "kernel/message.h"
#include "kernel/mutex.h"
#include "services/audio/pcm_block.h"
#include "services/audio/sound_reader.h"

/** The unit's one voice: a new sound takes the place of the one that is playing. For any task; the
 *  Audio task makes the samples, a little ahead of what is heard.
 *
 *      const auto handle = AudioPlayer().PlaySound({tToneItem{384, 200}});
 *      if (handle) AudioPlayer().StopSound(*handle);  // that one only, if it still plays */
class tAudioPlayer {
 public:
  /** Nothing, and what plays goes on, when that must not be disturbed: samples never are, other
   *  sounds by one that is to sound only in silence. However low the volume is, this sound has the
   *  least. */
  std::optional<int> PlaySound(tVariantList sound, bool onlyIfIdle = false, int leastVolume = 0);
  void StopSound(int handle);
  bool IsPlaying(int handle);
  void PlayPcm(const tPcmBlock& block, bool onlyIfIdle = false);
  /** 0 to 1024, from the next tone on. */
  void SetVolume(int volume);
  /** The same for how tones begin and end. */
  void SetEnvelope(const tEnvelopeItem& envelope);

  /** The task's entry. */
  void Run();

 private:
  bool IsBusy() const;
  void Silence();
  bool Feed();

  tMutex mutex{tLockRank::Service};
  tToneSynth synth;
  tToneSynth::tSamples samples;
  std::optional<tSoundReader> sound;  // until all its samples are made
  int newest = 0;                     // handle of the last sound
  int volume = 1024;
  int leastVolume = 0;  // of the last sound
  bool isPcm = false;   // what plays, if anything does
  tMailAddress address;
};

tAudioPlayer& AudioPlayer();
