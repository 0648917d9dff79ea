#include "kernel/host/can_driver.h"

#include <array>
#include <atomic>
#include <optional>
#include <utility>

#include "core/kernel_lock.h"
#include "kernel/host/plugs.h"
#include "kernel/tick.h"

namespace {

constexpr int kReconnectMs = 1000;

std::optional<std::string> Interface() { return PluggedIn("CAN", "Interface"); }

std::unique_ptr<host::CanLine> NamedLine() {
  const auto interface = Interface();
  auto line = interface ? host::OpenCanLine(*interface) : nullptr;
  if (interface && !line) TellUnopened(*interface);
  return line;
}

struct tFilter {
  std::uint32_t code = 0;
  std::uint32_t mask = 0;
  bool Passes(std::uint32_t id) const { return ((id ^ code) & mask) == 0; }
};

// Never ended: the tick still polls while the process exits.
struct tController {
  std::unique_ptr<host::CanLine> line;
  std::array<tFilter, 2> filters;
  tCanDriver::tLineSource source = NamedLine;
  bool isOpen = false;
  bool isSearched = false;
  std::atomic<int> sent = 0;
  std::atomic<int> received = 0;
};

tController& Controller() {
  static tController& controller = *new tController;
  return controller;
}

bool IsLost() {
  tKernelLock lock;
  const tController& controller = Controller();
  return controller.isOpen && (!controller.line || controller.line->IsGone());
}

void Reconnect(int) {
  auto line = IsLost() ? Controller().source() : nullptr;
  tKernelLock lock;
  if (line && Controller().isOpen) std::swap(Controller().line, line);
}

}  // namespace

bool tCanDriver::Open() {
  auto line = Controller().source();
  if (!line && !Interface()) return false;
  tKernelLock lock;
  tController& controller = Controller();
  controller.line = std::move(line);
  controller.isOpen = true;
  if (!std::exchange(controller.isSearched, true))
    AddTickDuty(DeviceSearch, kReconnectMs, Reconnect);
  return true;
}

void tCanDriver::Close() {
  tKernelLock lock;
  Controller().isOpen = false;
  Controller().line = nullptr;
}

bool tCanDriver::Write(const tCanFrame& frame) {
  tKernelLock lock;
  ++Controller().sent;
  return frame.length == 0 || !Controller().line || Controller().line->Write(frame);
}

bool tCanDriver::Read(tCanFrame& frame) {
  tKernelLock lock;
  tController& controller = Controller();
  while (controller.line && controller.line->Read(frame)) {
    const bool extended = frame.flags & tCanFrame::Extended;
    if (!controller.filters[extended].Passes(frame.id)) continue;
    ++controller.received;
    return true;
  }
  return false;
}

void tCanDriver::SetAcceptCode(bool extended, std::uint32_t code) {
  tKernelLock lock;
  Controller().filters[extended].code = code;
}

void tCanDriver::SetAcceptMask(bool extended, std::uint32_t mask) {
  tKernelLock lock;
  Controller().filters[extended].mask = mask;
}

void tCanDriver::CountSent() { ++Controller().sent; }
int tCanDriver::FramesSent() { return Controller().sent; }
int tCanDriver::FramesReceived() { return Controller().received; }

void tCanDriver::SetLineSource(tLineSource source) {
  Controller().source = source ? std::move(source) : NamedLine;
}
