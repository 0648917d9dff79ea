#pragma once

#include <string_view>

#include "kernel/host/serial_ports.h"

inline bool WriteText(int port, std::string_view text) {
  return tSerialPorts::Write(port,
                             {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
}
