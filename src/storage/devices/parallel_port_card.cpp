#include "storage/devices/parallel_port_card.h"

#include <array>

#include "storage/devices/card_crc.h"

tParallelPortCard::tParallelPortCard(int instance, std::unique_ptr<tSpiWire> wire)
    : tSpiSdCardVolume(instance), wire(std::move(wire)), isOpen(this->wire->Open()) {}

tCardResult tParallelPortCard::SendCommandBytes(std::span<const uint8_t> bytes) {
  if (!isOpen) return kCardPortClosed;
  wire->Send(bytes.data(), bytes.size());
  return kCardOk;
}

void tParallelPortCard::Clock(int cycles, bool selected) {
  if (!isOpen) return;
  if (!selected) return wire->Idle(cycles);
  for (int i = 0; i < cycles / 8; i++) wire->Exchange(0xFF);
}

tCardResult tParallelPortCard::ReadBytes(std::span<uint8_t> out, int pollLimit) {
  if (!isOpen) return kCardPortClosed;
  do {
    out[0] = wire->Exchange(0xFF);
  } while (out[0] == 0xFF && pollLimit-- > 0);
  if (out[0] == 0xFF) return kCardNoData;
  wire->Receive(out.data() + 1, out.size() - 1);
  return kCardOk;
}

tCardResult tParallelPortCard::WriteDataBlock(std::span<const uint8_t> data) {
  if (!isOpen) return kCardPortClosed;
  const uint16_t crc = BlockCrc(data);
  const std::array<uint8_t, 2> end = {uint8_t(crc >> 8), uint8_t(crc)};
  Clock(32, true);
  wire->Exchange(0xFE);
  wire->Send(data.data(), data.size());
  wire->Send(end.data(), end.size());
  const uint8_t response = wire->Exchange(0xFF);
  Clock(64, true);
  const tCardResult busy = WaitNotBusy(0, busyLimit * writeFactor);
  return (response & 0x0F) == 5 ? busy : kCardDataError;
}

tCardResult tParallelPortCard::WaitNotBusy(int startClocks, int limit) {
  if (!isOpen) return kCardPortClosed;
  Clock(startClocks, true);
  for (int i = 0; i < limit; i++) {
    if (wire->Exchange(0xFF) == 0xFF) return kCardOk;
  }
  return kCardBusy;
}
