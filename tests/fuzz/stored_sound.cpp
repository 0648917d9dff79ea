// links: services
#include "core/memory_stream.h"
#include "fuzz/fuzz.h"
#include "services/audio/sound_reader.h"

/** Whatever a record holds, each piece of its sound comes, and fits into the time for one tone. */
bool FuzzStoredSound(std::span<const std::uint8_t> bytes) {
  tMemoryStream stream(bytes);
  const auto list = ReadVariantList(stream);
  if (!list) return true;
  tSoundReader sound(*list);
  tToneSynth synth;
  tToneSynth::tSamples samples;
  for (int i = 0; i < 20 && sound.Next(synth, samples); ++i) {
    if (samples.size() > 20000) return false;
  }
  return true;
}
FUZZ(FuzzStoredSound,
     {std::string("\1\0\0\0\x80\1\xC8\0\2\0\xFF\xFF\5\0", 14),
      std::string("\3\0\x14\0\0\4\x14\0\0\4\x64\0\1\0\4\0\0\2\0\4\x40\0\2\0\2\0\5\0", 28)})
