#include "storage/devices/line_wire.h"

namespace {
constexpr uint8_t kClock = 0x80;
constexpr uint8_t kToCard = 0x01;    // low stands for 1
constexpr uint8_t kFromCard = 0x20;  // likewise
}  // namespace

uint8_t tLineWire::Exchange(uint8_t out) {
  uint8_t in = 0;
  for (int bit = 7; bit >= 0; bit--) {
    const uint8_t data = select | (out >> bit & 1 ? 0 : kToCard);
    lines->Write(data | kClock);
    in = uint8_t(in << 1 | !(lines->Read() & kFromCard));
    lines->Write(data);
  }
  return in;
}

void tLineWire::Idle(int cycles) {
  for (; cycles > 0; cycles--) {
    lines->Write(kClock);
    lines->Write(0);
  }
}
