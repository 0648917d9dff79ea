#include "storage/devices/nand_device.h"

#include <algorithm>
#include <cstdlib>

#include "core/little_endian.h"
#include "kernel/event_flags.h"
#include "storage/file_system_lock.h"

namespace {

constexpr int kAheadPart = 10;
constexpr int kAheadSectors = 1024;

/** What to fetch ahead; guarded by the file system lock. */
struct {
  tNandDevice* device = nullptr;
  uint32_t next = 0;
  int left = 0;
} ahead;
constinit tEventFlags aheadWake(1);

int32_t Number(const std::string& text) { return int32_t(std::strtol(text.c_str(), nullptr, 10)); }

}  // namespace

bool tNandDevice::useMemory = true;

tNandDevice::tNandDevice(int instance, int drive, tSectorMemory* memory)
    : tSectorDevice(VolumeTypeNand), instance(instance), drive(drive), memory(memory) {
  useMemory = true;
}

tNandDevice::~tNandDevice() {
  tFileSystemGuard guard;
  if (ahead.device == this) ahead = {};
}

int32_t tNandDevice::GetMediaId() {
  uint32_t id = 0;
  for (size_t at = 20; at < 40; at += 4) id ^= LoadLittle<uint32_t>(&identity[at]);
  return id == UINT32_MAX ? 0 : int32_t(id);
}

std::string tNandDevice::IdentityText(int firstWord, int words) const {
  std::string text;
  for (int word = firstWord; word < firstWord + words; word++) {
    for (const int byte : {word * 2 + 1, word * 2})
      if (identity[size_t(byte)]) text += char(identity[size_t(byte)]);
  }
  return text;
}

tMediaInfo tNandDevice::GetMediaInfo() {
  tMediaInfo info;
  info.valid = true;
  info.productName = IdentityText(27, 20);
  info.manufacturerId = uint32_t(Number(info.productName));
  info.revisionMinor = int16_t(Number(info.productName + IdentityText(23, 4)));
  info.serialNumber = GetMediaId();
  info.month = 1;
  info.year = 2004;
  return info;
}

bool tNandDevice::ReadSectors(uint32_t first, int count, uint8_t* out) {
  if (count > GetMaxReadSectors()) return false;
  const bool remember = memory && useMemory;
  bool wasRead = false;
  for (int i = 0; i < count; i++, out += kSectorSize) {
    const uint32_t sector = partitionOffset + first + uint32_t(i);
    if (remember && memory->GetSector(drive, sector, out)) continue;
    if (!ReadDeviceSectors(sector, 1, out)) return false;
    if (remember) memory->SetSector(drive, sector, out);
    wasRead = true;
  }
  // Reads of ten are those that fetch ahead.
  if (remember && wasRead && count >= 2 && count != kAheadPart) {
    ahead = {this, first + uint32_t(count), kAheadSectors};
    aheadWake.Set(1);
  }
  return true;
}

int tNandDevice::WriteSectors(uint32_t first, const uint8_t* data, int count) {
  first += partitionOffset;
  if (!WriteDeviceSectors(first, count, data)) return 0;
  for (int i = 0; memory && i < count; i++)
    memory->SetSector(drive, first + uint32_t(i), data + i * kSectorSize);
  return count;
}

bool tNandDevice::SwapFirstPartitions() {
  std::array<uint8_t, kSectorSize> table;
  partitionOffset = 0;
  if (!ReadDeviceSectors(0, 1, table.data())) return false;
  std::swap_ranges(&table[446], &table[462], &table[462]);
  return WriteSectors(0, table.data(), 1) == 1;
}

bool ReadAheadStep() {
  tFileSystemGuard guard;
  if (!ahead.device || ahead.left <= 0 || ahead.next + kAheadPart >= ahead.device->GetSectorCount())
    return false;
  const uint32_t first = ahead.next;
  ahead.next += kAheadPart;
  ahead.left -= kAheadPart;
  std::array<uint8_t, kAheadPart * tSectorDevice::kSectorSize> sectors;
  return ahead.device->ReadSectors(first, kAheadPart, sectors.data());
}

void RunReadAhead() {
  for (;;) {
    aheadWake.Wait();
    while (ReadAheadStep()) continue;
  }
}
