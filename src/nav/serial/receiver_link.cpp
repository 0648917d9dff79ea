#include "nav/serial/receiver_link.h"

#include <utility>

#include "core/kernel_lock.h"
#include "core/nmea_checksum.h"
#include "host/clock.h"
#include "kernel/host/serial_ports.h"
#include "nav/serial/tell_gps.h"
#include "nav/serial/write_text.h"

void tReceiverLink::Send(const tReceiverMessage& message) {
  if (isOpen) tSerialPorts::Write(kPort, ReceiverFrame(message));
}

void tReceiverLink::Send(std::string sentence) {
  NmeaAppendChecksum(sentence);
  if (isOpen) WriteText(kPort, sentence);
}

bool tReceiverLink::IsNmea() const {
  // Measured by the clock: no noise that looks like a message can shut the sentences out for good.
  constexpr int kQuietMs = 3000;
  tKernelLock lock;
  return !lastMessageMs || host::TheClock().Milliseconds() - *lastMessageMs >= kQuietMs;
}

void tReceiverLink::SetBaud(int to) {
  tKernelLock lock;
  if (isBaudLocked || bridgedPort) return;
  baud = to;
  tSerialPorts::SetBaudRate(kPort, baud);
}

void tReceiverLink::LockBaud(bool on) {
  tKernelLock lock;
  isBaudLocked = on;
}

void tReceiverLink::Open(int at) {
  isOpen = true;
  baud = at;
  tSerialPorts::Open(kPort, baud, [this](auto bytes) { OnInput(bytes); });
}

void tReceiverLink::Close() {
  isOpen = false;
  tSerialPorts::Close(kPort);
}

void tReceiverLink::Bridge(std::optional<int> port) {
  tKernelLock lock;
  bridgedPort = port;
}

std::optional<int> tReceiverLink::BridgedPort() const {
  tKernelLock lock;
  return bridgedPort;
}

void tReceiverLink::OnInput(std::span<const std::uint8_t> bytes) {
  if (bridgedPort) tSerialPorts::Write(*bridgedPort, bytes);
  messages.Feed(bytes, [this](tReceiverMessage message) {
    lastMessageMs = host::TheClock().Milliseconds();
    TellGps<tReceiverMail>(std::move(message));
  });
  if (IsNmea()) {
    sentences.Feed(
        bytes, [](std::string sentence) { TellGps<tSentenceMail>(std::move(sentence), kPort); });
  } else {
    sentences.Clear();
  }
}
