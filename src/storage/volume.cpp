#include "storage/volume.h"

void tVolume::Reset() {
  files.clear();
  present = mounted = false;
}

bool tVolume::IdentifyMedia() {
  mediaId = GetMediaId();
  return mediaId != -1;
}

tVolumeInfo tVolume::GetInfo() {
  tVolumeInfo info;
  info.type = type;
  info.present = present;
  info.mounted = mounted;
  info.maxFiles = static_cast<int>(files.size());
  if (mounted) info.fileSystem = tFileSystem::Host;
  return info;
}

tStoredFile* tVolume::Find(int32_t fileId) {
  const auto found = files.find(fileId);
  return found == files.end() ? nullptr : &found->second;
}

tStoredFile& tVolume::AddFile(tStoredFile file) {
  static int32_t nextFileId = 0;  // of all drives; guarded by the file system lock
  file.fileId = nextFileId++;
  file.volume = drive;
  return files.emplace(file.fileId, std::move(file)).first->second;
}
