#include "kernel/host/serial_ports.h"

#include <array>
#include <optional>
#include <string>
#include <utility>

#include "core/kernel_lock.h"
#include "kernel/host/plugs.h"
#include "kernel/host/serial_port.h"
#include "kernel/tick.h"

namespace {

constexpr int kPollMs = 10;
constexpr int kReconnectMs = 1000;

std::optional<std::string> DeviceOf(int port) {
  return PluggedIn("SERIAL PORTS", "Port" + std::to_string(port));
}

std::unique_ptr<host::SerialLine> NamedLine(int port) {
  const auto device = DeviceOf(port);
  auto line = device ? host::OpenSerialLine(*device) : nullptr;
  if (device && !line) TellUnopened(*device);
  return line;
}

// Never ended: tasks and the tick still use the ports while the process exits.
struct tPorts {
  std::array<std::shared_ptr<tSerialPort>, kSerialPorts> open;
  tSerialPorts::tLineSource source = NamedLine;
  bool isPolled = false;
};

tPorts& Ports() {
  static tPorts& ports = *new tPorts;
  return ports;
}

std::shared_ptr<tSerialPort> PortAt(int port) {
  return port >= 0 && port < kSerialPorts ? Ports().open[static_cast<std::size_t>(port)] : nullptr;
}

bool IsOpen(int port) {
  tKernelLock lock;
  return PortAt(port) != nullptr;
}

void Poll(int elapsedMs) {
  for (int i = 0; i < kSerialPorts; ++i) {
    // Held here, since its receiver may close it.
    if (const auto port = PortAt(i)) port->Poll(elapsedMs);
  }
}

bool IsLost(int port) {
  tKernelLock lock;
  return PortAt(port) && PortAt(port)->IsLost();
}

tSerialPorts::tLineSource Source() {
  tKernelLock lock;
  return Ports().source;
}

/** Opening a device may take its time, so it happens outside the lock. */
void Reconnect(int) {
  for (int port = 0; port < kSerialPorts; ++port) {
    auto line = IsLost(port) ? Source()(port) : nullptr;
    tKernelLock lock;
    if (line && IsLost(port)) PortAt(port)->Connect(std::move(line));
  }
}

void StartPolling() {
  tKernelLock lock;
  if (std::exchange(Ports().isPolled, true)) return;
  AddTickDuty(SerialPoll, kPollMs, Poll);
  AddTickDuty(DeviceSearch, kReconnectMs, Reconnect);
}

}  // namespace

bool tSerialPorts::Open(int port, int baud, tReceiver receiver) {
  if (port < 0 || port >= kSerialPorts || baud <= 0) return false;
  StartPolling();
  if (IsOpen(port)) {
    SetBaudRate(port, baud);
    return false;
  }
  auto line = Source()(port);
  if (!line && !DeviceOf(port)) return true;
  auto opened = std::make_shared<tSerialPort>(std::move(line), baud, std::move(receiver));
  tKernelLock lock;
  // Another task may have been quicker meanwhile.
  auto& place = Ports().open[static_cast<std::size_t>(port)];
  if (place) {
    place->SetBaudRate(baud);
    return false;
  }
  place = std::move(opened);
  return true;
}

bool tSerialPorts::Write(int port, std::span<const std::uint8_t> bytes) {
  tKernelLock lock;
  const auto open = PortAt(port);
  return open && open->Queue({bytes.begin(), bytes.end()});
}

void tSerialPorts::SetBaudRate(int port, int baud) {
  tKernelLock lock;
  const auto open = PortAt(port);
  if (open && baud > 0) open->SetBaudRate(baud);
}

tSerialPorts::tOutput tSerialPorts::Output(int port) {
  tKernelLock lock;
  const auto open = PortAt(port);
  if (!open || open->IsLost()) return tOutput::NoDevice;
  return open->IsDrained() ? tOutput::Sent : tOutput::Waiting;
}

void tSerialPorts::Close(int port) {
  if (port < 0 || port >= kSerialPorts) return;
  std::shared_ptr<tSerialPort> closed;  // ends after the lock
  tKernelLock lock;
  std::swap(closed, Ports().open[static_cast<std::size_t>(port)]);
}

void tSerialPorts::CloseAll() {
  for (int port = 0; port < kSerialPorts; ++port) Close(port);
}

void tSerialPorts::SetLineSource(tLineSource source) {
  tKernelLock lock;
  Ports().source = source ? std::move(source) : NamedLine;
}
