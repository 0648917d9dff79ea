#include "storage/fat/fat_sectors.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "storage/devices/sector_device.h"

void tFatSectors::Attach(tSectorDevice* newDevice) {
  device = newDevice;
  failed = false;
  SetPartition({0, device ? device->GetSectorCount() : 0});
}

void tFatSectors::SetPartition(tFatPartition newPartition) {
  partition = newPartition;
  written = false;
  kept.clear();
}

bool tFatSectors::IsInside(uint32_t first, uint32_t count) const {
  return first <= partition.sectorCount && count <= partition.sectorCount - first;
}

bool tFatSectors::Read(uint32_t first, uint32_t count, uint8_t* out) {
  if (!device || failed || !IsInside(first, count)) return false;
  const uint32_t most = uint32_t(device->GetMaxReadSectors());
  for (uint32_t sector = partition.firstSector + first; count > 0;) {
    KernelSafePoint();
    const uint32_t part = std::min(count, most);
    if (!device->ReadSectors(sector, int(part), out)) {
      std::fill_n(out, size_t(count) * 512, uint8_t(0));
      failed = true;
      return false;
    }
    sector += part;
    count -= part;
    out += size_t(part) * 512;
  }
  return true;
}

bool tFatSectors::Write(uint32_t first, uint32_t count, const uint8_t* data) {
  if (!device || failed || !IsInside(first, count)) return false;
  Forget(first, count);
  written = true;
  const uint32_t most = uint32_t(device->GetMaxWriteSectors());
  for (uint32_t sector = partition.firstSector + first; count > 0;) {
    KernelSafePoint();
    const uint32_t part = std::min(count, most);
    if (device->WriteSectors(sector, data, int(part)) != int(part)) {
      failed = true;
      return false;
    }
    sector += part;
    count -= part;
    data += size_t(part) * 512;
  }
  return true;
}

bool tFatSectors::WriteZeros(uint32_t first, uint32_t count) {
  static constexpr uint32_t kPart = 64;
  static constexpr std::array<uint8_t, kPart * 512> kZeros{};
  for (; count > kPart; first += kPart, count -= kPart) {
    if (!Write(first, kPart, kZeros.data())) return false;
  }
  return Write(first, count, kZeros.data());
}

tFatSectors::tKept& tFatSectors::Place(uint32_t number) {
  kept.reserve(kKeptSectors);
  while (kept.size() < kKeptSectors) {
    KernelSafePoint();  // memory that is touched for the first time comes slowly
    kept.emplace_back();
  }
  return kept[number % kKeptSectors];
}

void tFatSectors::Forget(uint32_t first, uint32_t count) {
  if (kept.empty()) return;
  for (uint32_t i = 0; i < std::min(count, kKeptSectors); i++) {
    tKept& place = Place(first + i);
    if (place.number >= first && place.number - first < count) place.number = kNone;
  }
}

const tFatSectors::tSector* tFatSectors::ReadKept(uint32_t number) {
  tKept& place = Place(number);
  if (place.number != number) {
    place.number = kNone;
    if (!Read(number, 1, place.data.data())) return nullptr;
    place.number = number;
  }
  return &place.data;
}

bool tFatSectors::WriteKept(uint32_t number, const tSector& data) {
  const tSector written = data;  // `data` may be the kept sector itself
  if (!Write(number, 1, written.data())) return false;
  tKept& place = Place(number);
  place.number = number;
  place.data = written;
  return true;
}
