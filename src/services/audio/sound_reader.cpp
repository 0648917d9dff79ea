#include "services/audio/sound_reader.h"

#include <algorithm>

bool tSoundReader::Next(tToneSynth& synth, tToneSynth::tSamples& samples) {
  samples.clear();
  while (samples.empty() && next < sound.size()) {
    const tVariantItem& item = sound[next++];
    if (const auto* tone = std::get_if<tToneItem>(&item)) {
      synth.Add(*tone, samples);
    } else if (const auto* sweep = std::get_if<tSweepItem>(&item)) {
      synth.Add(*sweep, samples);
    } else if (const auto* envelope = std::get_if<tEnvelopeItem>(&item)) {
      synth.SetEnvelope(*envelope);
    } else if (const auto* repeat = std::get_if<tRepeatItem>(&item)) {
      OnRepeat(repeat->count);
    } else {
      loopStart = next;
      isLoopHeard = false;
      playsLeft = 0;
    }
  }
  if (samples.empty() && !std::exchange(isOver, true)) synth.Finish(samples);
  isLoopHeard |= !samples.empty();
  return !samples.empty();
}

void tSoundReader::OnRepeat(int count) {
  if (!isLoopHeard) {  // nor will it ever be
    next = sound.size();
  } else if (count == tRepeatItem::kForever) {
    next = loopStart;
  } else {
    if (playsLeft == 0) playsLeft = std::max(count, 1);
    if (--playsLeft > 0) next = loopStart;
  }
  isLoopHeard = false;
}
