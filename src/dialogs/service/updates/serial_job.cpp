#include "dialogs/service/updates/serial_job.h"

#include <algorithm>

#include "core/text/translate.h"
#include "core/trace.h"
#include "host/clock.h"
#include "kernel/host/serial_ports.h"

namespace {

using enum tSerialPorts::tOutput;

constexpr int kBitsPerByte = 10;
constexpr int kStuckMs = 20000;

tString LineFailure() {
  DbgPrintf("Error with SendBytes");
  return Tr("The data could not be sent.");
}

}  // namespace

std::int64_t tSerialJob::Now() { return host::TheClock().Milliseconds(); }

void tSerialJob::Step() {
  if (hasEnded) return;
  if (!borrowed) borrowed = tBorrowedPort::Borrow(port, baud);
  if (!borrowed) return;
  if (IsLineDead()) Fail(LineFailure());
  if (!hasEnded && Now() >= pausedUntilMs) Work();
  if (hasEnded) borrowed = nullptr;
}

bool tSerialJob::IsLineDead() const {
  const auto output = tSerialPorts::Output(port);
  return output == NoDevice || (output == Waiting && sentByMs > 0 && Now() > sentByMs + kStuckMs);
}

void tSerialJob::Write(std::span<const std::uint8_t> bytes) {
  if (hasEnded) return;
  if (!tSerialPorts::Write(port, bytes)) return Fail(LineFailure());
  sentByMs = std::max(sentByMs, Now()) + std::ssize(bytes) * kBitsPerByte * 1000 / baud;
}

void tSerialJob::Write(std::string_view text) {
  Write(std::span(reinterpret_cast<const std::uint8_t*>(text.data()), text.size()));
}

void tSerialJob::SetBaud(int to) {
  baud = to;
  tSerialPorts::SetBaudRate(port, baud);
}

bool tSerialJob::IsSent() const { return tSerialPorts::Output(port) == Sent; }

void tSerialJob::Fail(const tString& why) {
  hasEnded = true;
  failure = why;
}
