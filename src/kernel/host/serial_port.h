#pragma once

#include <deque>
#include <vector>

#include "kernel/host/serial_ports.h"

/** One open port: its line and the writes that wait for it. Everything runs under the kernel lock;
 *  the host's calls never wait. */
class tSerialPort {
 public:
  tSerialPort(std::unique_ptr<host::SerialLine> line, int baud, tSerialPorts::tReceiver receiver);

  bool Queue(std::vector<std::uint8_t> bytes);
  void SetBaudRate(int baud);
  /** All that was queued is on the wire. */
  bool IsDrained() const;
  /** Gives the receiver what has arrived, then writes on. */
  void Poll(int elapsedMs);

  /** The device is gone; a new line may take its place, and carries on with
   *  the writes of the last two seconds. */
  bool IsLost() const { return !line; }
  void Connect(std::unique_ptr<host::SerialLine> newLine);

 private:
  struct tWrite {
    std::vector<std::uint8_t> bytes;
    int baud;
    int delayMs;
    std::int64_t queuedUs;
    std::size_t sent = 0;
  };

  void DropStale();
  void Receive();
  void Send();
  bool SwitchRate(int baud);
  std::size_t Put(std::span<const std::uint8_t> bytes);

  std::unique_ptr<host::SerialLine> line;
  tSerialPorts::tReceiver receiver;
  /** The rate of new writes; the line follows when their turn comes. */
  int baud;
  int lineBaud = 0;
  std::deque<tWrite> writes;
  /** When the line has sent what it was given, in microseconds of host::Clock. */
  std::int64_t busyUntil = 0;
};
