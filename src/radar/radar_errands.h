#pragma once

#include <deque>
#include <functional>

#include "kernel/message.h"
#include "radar/link/radar_link.h"

/** What the radar wants of other services: bytes on the line, another rate, an alarm. They take locks
 *  of their own, so the wishes are only noted, from any task, and the Radar task carries them out in
 *  their order while it holds none. */
class tRadarErrands : public tScannerPort {
 public:
  void Send(scanner::tBytes bytes) override;
  void SetBaudRate(int baud) override;
  void RaiseAlarm(int alarm) override;
  void Add(std::function<void()> errand);

  /** The Radar task gives its mailbox, where it is woken when there is something to do. */
  void SetRunner(const tMailAddress& mailbox) { runner = mailbox; }
  void Run();

 private:
  /** Bytes are gathered, since a port takes only so many writes. */
  struct tErrand {
    tByteArray bytes;
    std::function<void()> then;
  };
  void Note(scanner::tBytes bytes, std::function<void()> then);

  std::deque<tErrand> waiting;  // under the kernel lock
  tMailAddress runner;
};
