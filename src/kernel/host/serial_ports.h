#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>

#include "host/serial_line.h"

constexpr int kSerialPorts = 4;

/** The serial plugs of the unit, 0 to 3. The device behind each stands in the ".ini" file:
 *
 *      [SERIAL PORTS]
 *      Port0=/dev/ttyUSB0
 *
 *  One that is not plugged in while its port is open is found when it comes. A port number out of
 *  range, or a closed port, makes every call do nothing. */
class tSerialPorts {
 public:
  /** Gets what has arrived, at most 1274 bytes a call, inside the timer interrupt. */
  using tReceiver = std::function<void(std::span<const std::uint8_t>)>;

  /** True when the port was closed, even if it has no device: then it is closed again. An open port
   *  keeps its receiver and only changes its rate. */
  static bool Open(int port, int baud, tReceiver receiver);
  /** Queues a copy and returns at once. False when 40 writes wait already. */
  static bool Write(int port, std::span<const std::uint8_t> bytes);
  /** For what is written from now on. Zero bytes around the change let the peer find the new rate.
   */
  static void SetBaudRate(int port, int baud);
  enum class tOutput { Sent, Waiting, NoDevice };
  /** How far the writes have got. A closed port has no device. */
  static tOutput Output(int port);
  /** Drops what is not sent yet. */
  static void Close(int port);
  static void CloseAll();

  /** Puts other lines behind the ports than those of the ".ini" file; null for a port without one.
   *  For tests and the test bench. */
  using tLineSource = std::function<std::unique_ptr<host::SerialLine>(int port)>;
  static void SetLineSource(tLineSource source);
};
