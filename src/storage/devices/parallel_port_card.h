#pragma once

#include <memory>

#include "storage/devices/spi_sd_card.h"
#include "storage/devices/spi_wire.h"

/** The card in an adapter on the PC's parallel port. */
class tParallelPortCard : public tSpiSdCardVolume {
 public:
  tParallelPortCard(int instance, std::unique_ptr<tSpiWire> wire);

 protected:
  tCardResult SendCommandBytes(std::span<const uint8_t> bytes) override;
  void Clock(int cycles, bool selected) override;
  tCardResult ReadBytes(std::span<uint8_t> out, int pollLimit) override;
  tCardResult WriteDataBlock(std::span<const uint8_t> data) override;
  tCardResult WaitNotBusy(int startClocks, int limit) override;
  void SetClock(int) override {}  // the port runs as fast as it can
  bool SetPower(bool) override { return false; }

 private:
  std::unique_ptr<tSpiWire> wire;
  bool isOpen;
};
