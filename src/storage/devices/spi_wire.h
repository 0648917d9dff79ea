#pragma once

#include <cstddef>
#include <cstdint>

/** The wires to a card in SPI mode. Every byte that goes out brings one in; a card that has nothing
 *  to say leaves its line high, which reads as 0xFF. */
class tSpiWire {
 public:
  virtual ~tSpiWire() = default;

  /** Takes hold of the adapter. False when there is none or another program has it. */
  virtual bool Open() = 0;
  virtual uint8_t Exchange(uint8_t out) = 0;
  /** Clock cycles with the card not selected, which end what it was doing. */
  virtual void Idle(int cycles) = 0;

  virtual void Send(const uint8_t* data, size_t count) {
    for (size_t i = 0; i < count; i++) Exchange(data[i]);
  }
  virtual void Receive(uint8_t* out, size_t count) {
    for (size_t i = 0; i < count; i++) out[i] = Exchange(0xFF);
  }
};
