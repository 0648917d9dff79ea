#pragma once

#include <memory>

#include "host/parallel_port.h"
#include "storage/devices/spi_wire.h"

/** The wires to a real card in the adapter on a parallel port, moved line by line. */
class tLineWire : public tSpiWire {
 public:
  /** The first card of the adapter has instance 0. */
  tLineWire(std::unique_ptr<host::tPortLines> lines, int instance)
      : lines(std::move(lines)), select(instance == 0 ? 0x02 : 0x04) {}

  bool Open() override { return lines != nullptr; }
  uint8_t Exchange(uint8_t out) override;
  void Idle(int cycles) override;

 private:
  const std::unique_ptr<host::tPortLines> lines;
  const uint8_t select;
};
