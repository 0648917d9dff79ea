#include "userdata/settings/serial_number.h"

#include <random>

tSerialNumber DrawSerialNumber() {
  // Units that are switched on together must not draw the same, so no clock and no seed will do.
  std::random_device device;
  return {std::uniform_int_distribution<std::uint32_t>(1)(device)};
}
