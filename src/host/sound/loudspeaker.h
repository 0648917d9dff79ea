#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

#include "host/wave_output.h"

namespace host {

/** The PC's usual sound device. It is opened when there is something to hear, and closed some seconds
 *  after the last sound, on a thread of its own: that can take the PC a while. While it cannot be had,
 *  every sound takes its time all the same, and the next one tries again: another program may hold
 *  it for a moment only. */
class Loudspeaker final : public WaveOutput {
 public:
  Loudspeaker();
  ~Loudspeaker() override;

  void Play(std::span<const std::int16_t> samples, int framesPerSecond) override;
  void Stop() override;
  int MsLeft() override;

 private:
  void Run();
  /** The number of the device, 0 when it cannot be had. */
  unsigned Open(int framesPerSecond);
  /** The device asks for more, on a thread of SDL. */
  void Give(std::span<std::int16_t> wanted);

  std::mutex mutex;  // of all below
  std::condition_variable news;
  std::vector<std::int16_t> waiting;  // for the device to take
  int rate = 0;                       // of what waits
  bool isSilent = false;              // what plays is not heard
  bool isEnding = false;
  bool isFailureTold = false;  // of the thread alone
  std::thread thread;          // last: it uses the others
};

}  // namespace host
