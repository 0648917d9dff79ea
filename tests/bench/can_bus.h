#pragma once

#include <functional>
#include <memory>
#include <string>

#include "host/can_line.h"

/** A CAN bus inside the process, since many machines have none: the unit's plug and a log at the
 *  other end, both in instrument time. Pass Plug() to tCanDriver::SetLineSource. */
class tCanBus {
 public:
  tCanBus();
  ~tCanBus();

  std::unique_ptr<host::CanLine> Plug();
  /** The unit's adapter is gone until Plug() is called again. */
  void PullOut();
  /** Plays a candump log, its first frame now. False, with nothing played, when a line of it is
   *  none; empty lines do no harm. */
  bool Play(const std::string& log);
  void Send(const tCanFrame& frame);
  /** Hears each frame as the unit sends it, under the kernel lock. One listener at a time. */
  void Listen(std::function<void(const tCanFrame&)> listener);
  /** What the unit has sent since the last call, as a candump log. */
  std::string TakeLog();

 private:
  struct tState;
  class tLine;
  std::shared_ptr<tState> state;
};
