#include "dialogs/service/files/drives.h"

#include "core/heap.h"
#include "storage/file_reader.h"
#include "storage/flash_proxy.h"
#include "storage/volume_type.h"

std::vector<int> UsersDrives() {
  const tFlashProxy flash;
  std::vector<int> drives;
  for (int drive = 0; drive < flash.GetVolumeCount(); ++drive) {
    const tVolumeInfo volume = flash.GetVolumeInfo(drive);
    const bool isUsers = IsCardVolumeType(volume.type) || volume.type == VolumeTypeMapDirectory ||
                         volume.type == VolumeTypeNand;
    if (isUsers && volume.present) drives.push_back(drive);
  }
  return drives;
}

std::optional<tByteArray> ReadFileInOnePiece(std::int32_t fileId, std::int32_t most) {
  tFileReader reader;
  if (!reader.Open(fileId, false) || reader.Size() > std::min(most, kDeviceHeapSize)) {
    return std::nullopt;
  }
  const auto size = static_cast<std::size_t>(reader.Size());
  constexpr std::size_t kAtOnce = 0x10000;  // the PC takes a while to find room for millions
  tByteArray bytes;
  bytes.reserve(size);
  while (bytes.size() < size && !reader.IsClosed()) {
    const std::size_t known = bytes.size();
    bytes.resize(std::min(size, known + kAtOnce));
    reader.ReadBytes(std::span(bytes).subspan(known));
  }
  if (reader.IsClosed()) return std::nullopt;
  return bytes;
}
