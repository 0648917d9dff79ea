#include "storage/devices/host_drive_device.h"

#include <algorithm>

#include "core/little_endian.h"
#include "host/removable_disk.h"

namespace {

constexpr uint32_t kMaxSectors = 0x10000000;  // 128 GiB

struct tPartition {
  uint32_t first;
  uint32_t count;
};

tPartition PartitionEntry(const uint8_t* table, int number) {
  const uint8_t* entry = table + 446 + number * 16;
  return {LoadLittle<uint32_t>(entry + 8), LoadLittle<uint32_t>(entry + 12)};
}

}  // namespace

void tHostDriveDevice::InitializeDevice() {
  disk = host::tFile(
      imageFolder.empty() ? host::FirstRemovableDisk() : imageFolder + "/DriveImage.bin",
      host::tFile::tAccess::Read);
  const int64_t diskSectors = disk.Size() / kSectorSize;
  partitionOffset = 0;
  sectorCount = uint32_t(std::min<int64_t>(diskSectors, UINT32_MAX));

  std::array<uint8_t, kSectorSize> table;
  if (sectorCount > 0 && ReadDeviceSectors(0, 1, table.data())) {
    const tPartition own = PartitionEntry(table.data(), instance ? 1 : 0);
    if (own.first < sectorCount && own.count > 0 && own.count <= sectorCount) {
      partitionOffset = own.first;
      sectorCount = own.count;
    }
  }
  if (partitionOffset > kMaxSectors || sectorCount > kMaxSectors) partitionOffset = sectorCount = 0;
}

bool tHostDriveDevice::ReadDeviceSectors(uint32_t first, int count, uint8_t* out) {
  const size_t bytes = size_t(count) * kSectorSize;
  return disk.ReadAt(int64_t(first) * kSectorSize, out, bytes) == bytes;
}
