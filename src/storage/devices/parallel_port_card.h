#pragma once

#include <memory>
#include <string>

#include "storage/devices/spi_sd_card.h"
#include "storage/devices/spi_wire.h"

/** The wire to what a path of the PC names: a card made of an image file, or the adapter for real
 *  cards when it is a parallel port. */
std::unique_ptr<tSpiWire> MakeCardWire(const std::string& path, int instance);

/** The card in the adapter on the PC's parallel port: the instrument's drive A. What stands on the
 *  other side of the wire is a real card or one made of an image file. */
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
  void BeginRun(int64_t end) override { wire->BeginRun(end); }
  bool EndRun() override { return wire->EndRun(); }

 private:
  std::unique_ptr<tSpiWire> wire;
  bool isOpen;
};
