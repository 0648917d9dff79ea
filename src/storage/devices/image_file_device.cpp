#include "storage/devices/image_file_device.h"

#include <algorithm>

tImageFileDevice::tImageFileDevice(int instance, std::string image)
    : tSectorDevice(VolumeTypeImageCard), instance(instance), path(std::move(image)) {
  path.back() = char('0' + instance);
}

void tImageFileDevice::StartMedia() {
  if (IsMediaPresent()) file = host::tFile(path, host::tFile::tAccess::Create);
}

bool tImageFileDevice::ReadSectors(uint32_t first, int count, uint8_t* out) {
  if (!file.IsOpen() || first + uint64_t(count) > kSectors) return false;
  const size_t bytes = size_t(count) * kSectorSize;
  const size_t read = file.ReadAt(int64_t(first) * kSectorSize, out, bytes);
  std::fill(out + read, out + bytes, uint8_t(0));  // the file grows as it is written
  return true;
}

int tImageFileDevice::WriteSectors(uint32_t first, const uint8_t* data, int count) {
  if (first + uint64_t(count) > kSectors) return 0;
  const size_t bytes = size_t(count) * kSectorSize;
  return file.IsOpen() && file.WriteAt(int64_t(first) * kSectorSize, data, bytes) ? count : 0;
}
