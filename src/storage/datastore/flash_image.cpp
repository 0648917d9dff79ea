#include "storage/datastore/flash_image.h"

#include <algorithm>

#include "kernel/host_wait.h"

tFlashImage::tOpened tFlashImage::Open(const std::string& path) {
  file = host::tFile(path, host::tFile::tAccess::Create);
  const bool isWritable = file.IsOpen();
  if (!isWritable) file = host::tFile(path, host::tFile::tAccess::Read);
  if (!file.IsOpen()) return tOpened::MemoryOnly;
  if (!file.Lock()) {
    file.Close();
    return tOpened::InUse;
  }
  const auto present = static_cast<std::size_t>(std::min<std::int64_t>(file.Size(), kSize));
  if (file.ReadAt(0, bytes.data(), present) == present && isWritable &&
      (present == kSize ||
       file.WriteAt(static_cast<std::int64_t>(present), bytes.data() + present, kSize - present))) {
    ++writes;  // what the last run wrote may still be on its way to the disk
    return tOpened::Kept;
  }
  file.Close();
  return tOpened::MemoryOnly;
}

bool tFlashImage::Write(int address, std::span<const std::uint8_t> data) {
  const auto place = std::span(bytes).subspan(address, data.size());
  if (!file.IsOpen()) {
    std::ranges::copy(data, place.begin());
    return true;
  }
  ++writes;
  return file.WriteAt(address, data.data(), data.size()) &&
         file.ReadAt(address, place.data(), place.size()) == place.size() &&
         std::ranges::equal(data, place);
}

bool tFlashImage::Fill(int address, int count, std::uint8_t value) {
  return Write(address, std::vector<std::uint8_t>(count, value));
}

bool tFlashImage::Sync() {
  const std::uint32_t present = writes;
  if (present == syncedWrites) return true;
  {
    tHostWait wait;
    if (!file.Sync()) return false;
  }
  syncedWrites = present;
  return true;
}
