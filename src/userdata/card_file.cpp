#include "userdata/card_file.h"

#include "storage/file_system_lock.h"
#include "storage/volume_manager.h"

namespace {

bool WriteFile(const std::string& path, std::span<const std::uint8_t> bytes) {
  tCardFile file(path, kFatWrite | kFatCreate | kFatTruncate);
  return file.IsOpen() && file.Write(bytes) && file.Close();
}

}  // namespace

std::string CardPath(int drive, const tString& name) {
  return std::string{static_cast<char>('A' + drive), ':', '\\'} + name.ToUtf8();
}

std::string CardPathOf(std::int32_t fileId) {
  const tFileSystemGuard guard;
  tVolume* drive = VolumeManager().VolumeOf(fileId);
  return drive ? drive->Find(fileId)->path : "";
}

tVolumeResult ReplaceCardFile(std::string_view path, std::span<const std::uint8_t> bytes,
                              const tDateTime& written) {
  // The old file stays until the new one is whole, even when the power fails meanwhile.
  const std::string unfinished = std::string(path) + "~";
  FatSetDateTime(written);
  if (WriteFile(unfinished, bytes) && FatReplace(unfinished, path)) {
    VolumeManager().RefreshFile(path);
    return tVolumeResult::Done;
  }
  FatUnlink(unfinished);
  const int drive = path.front() - 'A';
  const bool isFull =
      FatCheckDrive(drive) && !FatHasFailed(drive) && FatFreeSpace(drive) < std::ssize(bytes);
  return isFull ? tVolumeResult::Full : tVolumeResult::Failed;
}
