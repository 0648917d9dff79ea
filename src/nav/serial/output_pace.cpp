#include "nav/serial/output_pace.h"

#include <algorithm>

int SecondsBetweenOutputs(const tSerialPortSettings& ports) {
  constexpr int kSeconds[] = {8, 4, 2};  // by the baud index; 1 from there up
  int slowest = std::ssize(kBaudTable);
  for (const auto* port : {&ports.port1, &ports.port2}) {
    if (port->nmeaOut) slowest = std::min(slowest, static_cast<int>(port->baudIndex));
  }
  return slowest >= 0 && slowest < std::ssize(kSeconds) ? kSeconds[slowest] : 1;
}
