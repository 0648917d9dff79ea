#include "nav/nmea0183/output_pace.h"

#include <algorithm>

bool tOutputPace::IsDue(const tSerialPortSettings& ports) {
  constexpr int kBitsForAllSentences = 9600;
  int slowest = 0;
  for (const tSerialPortUse& port : {ports.port1, ports.port2}) {
    if (!port.nmeaOut) continue;
    const int baud = kBaudTable[port.baudIndex];
    slowest = slowest == 0 ? baud : std::min(slowest, baud);
  }
  if (slowest == 0 || ++secondsWaited < kBitsForAllSentences / slowest) return false;
  secondsWaited = 0;
  return true;
}
