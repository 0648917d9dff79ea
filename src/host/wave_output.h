#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace host {

/** Where the unit's sound goes: frames of a left and a right sample of 16 bits. Its calls never wait
 *  for the PC. One caller at a time.
 *
 *  This one is a PC without loudspeakers: what it plays takes its time and is not heard. */
class WaveOutput {
 public:
  virtual ~WaveOutput() = default;
  /** Goes on behind what is playing, without a gap. */
  virtual void Play(std::span<const std::int16_t> samples, int framesPerSecond);
  /** Ends what is playing, and forgets what would have followed. */
  virtual void Stop();
  /** Until all has been played; 0 when it is silent. */
  virtual int MsLeft();

 protected:
  /** Leaves so much of the samples that what sounds ends without a click. */
  static void FadeOut(std::vector<std::int16_t>& samples, int framesPerSecond);

 private:
  std::int64_t endMs = 0;
};

WaveOutput& TheWaveOutput();
/** Null: no loudspeakers. Before the tasks start, or in tests. */
void SetWaveOutput(WaveOutput* output);

}  // namespace host
