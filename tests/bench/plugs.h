#pragma once

#include <array>

#include "bench/can_bus.h"
#include "bench/serial_cable.h"
#include "kernel/host/can_driver.h"
#include "kernel/host/serial_ports.h"

/** The far ends of all the unit's plugs. They have to last as long as the unit. */
struct tPlugs {
  std::array<tSerialCable, kSerialPorts> serial;
  tCanBus bus;

  /** Before the kernel starts. */
  void Connect() {
    tSerialPorts::SetLineSource(
        [this](int port) { return serial[static_cast<std::size_t>(port)].Plug(); });
    tCanDriver::SetLineSource([this] { return bus.Plug(); });
  }
};
