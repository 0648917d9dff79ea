#include "graphics/skin_files.h"

#include "storage/fat/fat_files.h"

namespace {

constexpr const char* kDefaultFolders[] = {"A:\\Skins\\Default\\", "A:\\Skins\\Default\\", ""};

}  // namespace

const std::string& GetSkinFolder() {
  static const std::string folder = kDefaultFolders[0];
  return folder;
}

const char* GetDefaultSkinFolder(int index) {
  return index >= 0 && index < 3 ? kDefaultFolders[index] : nullptr;
}

std::optional<tFileBytes> ReadOpenFile(int fatHandle, std::int32_t limit) {
  tFatStat status;
  if (FatFstat(fatHandle, status) != 0 || status.size > static_cast<std::uint32_t>(limit) ||
      FatLseek(fatHandle, 0, tFatSeek::Start) != 0) {
    return std::nullopt;
  }
  tFileBytes bytes(status.size);
  const auto size = static_cast<std::int32_t>(bytes.size());
  if (FatRead(fatHandle, bytes.data(), size) != size) return std::nullopt;
  return bytes;
}

std::optional<tFileBytes> ReadWholeFile(const std::string& path, std::int32_t limit) {
  const int handle = FatOpen(path, kFatRead);
  if (handle < 0) return std::nullopt;
  auto bytes = ReadOpenFile(handle, limit);
  FatClose(handle);
  return bytes;
}

std::optional<tFileBytes> ReadSkinFile(const std::string& name, std::int32_t limit) {
  if (auto bytes = ReadWholeFile(GetSkinFolder() + name, limit)) return bytes;
  for (int i = 0; GetDefaultSkinFolder(i); ++i) {
    if (auto bytes = ReadWholeFile(GetDefaultSkinFolder(i) + name, limit)) return bytes;
  }
  return std::nullopt;
}
