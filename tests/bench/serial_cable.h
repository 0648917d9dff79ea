#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "host/serial_line.h"

/** The other end of a serial plug, for tests: what is sent into it arrives at the port's speed in
 *  instrument time. Pass Plug() to tSerialPorts::SetLineSource. */
class tSerialCable {
 public:
  tSerialCable();
  ~tSerialCable();

  std::unique_ptr<host::SerialLine> Plug();
  /** The device vanishes until it is plugged again. */
  void PullOut();

  void Send(const std::string& bytes);
  /** What the port has written since the last call. */
  std::string TakeReceived();
  /** The rates that the port has set, in order. */
  const std::vector<int>& Rates() const;
  /** How many more bytes the port can write, as if its peer read slowly; -1 any number. */
  void SetRoom(int bytes);

 private:
  struct tState;
  class tLine;
  std::shared_ptr<tState> state;
};
