#include "storage/single_file_volume.h"

#include "storage/file_system_lock.h"
#include "storage/volume_manager.h"

void tSingleFileVolume::SelectFile(const std::string& path) {
  {
    tFileSystemGuard guard;
    if (path != selected) selections++;
    selected = path;
  }
  VolumeManager().MediaCheck();
}

void tSingleFileVolume::Mount() {
  Reset();
  if (!selected.empty()) AddFile(Describe(selected));
  present = mounted = true;
}

tVolumeResult tSingleFileVolume::CreateFile(const tNewFile& wanted, int32_t& fileId) {
  if (selected.empty()) return tVolumeResult::NoVolume;
  files.clear();
  CloseFile();
  tStoredFile& file = AddFile(Describe(selected));
  file.fileType = wanted.fileType;
  file.size = 0;
  file.busy = true;
  fileId = file.fileId;
  if (FileOf(file).Resize(0)) return tVolumeResult::Done;
  file.busy = false;
  return tVolumeResult::Failed;
}

bool tSingleFileVolume::OpenForWriting(tStoredFile&) {
  CloseFile();
  return true;
}
