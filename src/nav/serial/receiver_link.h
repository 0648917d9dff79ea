#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "nav/gps/receiver_mail.h"
#include "nav/serial/receiver_framer.h"
#include "nav/serial/sentence_framer.h"

/** The built-in receiver, on port 0. It speaks NMEA 0183 or a binary protocol and changes between
 *  them when it is told to, or when it restarts; the unit follows what it hears. For any task and
 *  interrupt. */
class tReceiverLink {
 public:
  static constexpr int kPort = 0;

  void Send(const tReceiverMessage& message);
  /** Without checksum. */
  void Send(std::string sentence);
  /** False from a message of the binary protocol until 3 s after the last one. */
  bool IsNmea() const;

  void SetBaud(int to);
  int Baud() const { return baud; }
  /** Holds the speed while the receiver gets new software. */
  void LockBaud(bool on);

  /** For the serial server, which says whether the port is open. */
  void Open(int at);
  void Close();
  bool IsOpen() const { return isOpen; }
  /** Whatever the receiver says goes to this port too. */
  void Bridge(std::optional<int> port);
  std::optional<int> BridgedPort() const;

 private:
  void OnInput(std::span<const std::uint8_t> bytes);

  std::atomic<bool> isOpen = false;  // closed, the port may be somebody else's
  std::atomic<int> baud = 4800;
  bool isBaudLocked = false;
  std::optional<int> bridgedPort;
  tReceiverFramer messages;
  tSentenceFramer sentences;
  std::optional<std::int64_t> lastMessageMs;
};
