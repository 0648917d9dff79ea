#include "storage/devices/nand_file_device.h"

void tNandFileDevice::InitializeDevice() {
  constexpr uint32_t kSectors = 4096;
  file = host::tFile(folder + "/NAND_Flash_File_System.bin", host::tFile::tAccess::Write);
  sectorCount = kSectors;
  partitionOffset = 0;
}

bool tNandFileDevice::ReadDeviceSectors(uint32_t first, int count, uint8_t* out) {
  const size_t bytes = size_t(count) * kSectorSize;
  return file.IsOpen() && file.ReadAt(int64_t(first) * kSectorSize, out, bytes) == bytes;
}

bool tNandFileDevice::WriteDeviceSectors(uint32_t first, int count, const uint8_t* data) {
  return file.IsOpen() &&
         file.WriteAt(int64_t(first) * kSectorSize, data, size_t(count) * kSectorSize);
}
