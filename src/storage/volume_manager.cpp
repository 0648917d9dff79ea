#include "storage/volume_manager.h"

#include <vector>

#include "core/heap.h"
#include "core/text/letter_case.h"
#include "core/trace.h"
#include "storage/block_cache.h"
#include "storage/file_system_lock.h"
#include "storage/file_writer.h"
#include "storage/volume_factory.h"

tVolumeManager& VolumeManager() {
  static auto& manager = *new tVolumeManager;
  return manager;
}

tVolumeManager::tVolumeManager() {
  for (int drive = 0; drive < kDrives; drive++) {
    volumes[static_cast<size_t>(drive)] = CreateVolume(drive);
  }
  SetDeviceHeapReserve([] { return BlockCache().FreeSomeMemory(); });
}

tVolume* tVolumeManager::Volume(int drive) const {
  return drive >= 0 && drive < kDrives ? volumes[static_cast<size_t>(drive)].get() : nullptr;
}

tVolume* tVolumeManager::VolumeOf(int32_t fileId) const {
  for (const auto& volume : volumes) {
    if (volume->Find(fileId)) return volume.get();
  }
  return nullptr;
}

void tVolumeManager::TellFilesChanged() {
  ready = true;
  listeners.Tell(tFlashNews::Files);
}

void tVolumeManager::MediaCheck() {
  if (checksSuspended) return;
  std::vector<int> removed, mounted;
  bool filesGone = false, filesChanged = false;
  {
    tFileSystemGuard guard;
    for (const auto& volume : volumes) {
      if (!volume->IsPresent() || !volume->IsMediaExchanged()) continue;
      filesGone |= !volume->Files().empty();
      volume->Reset();
      removed.push_back(volume->drive);
    }
    if (filesGone) BlockCache().Clear();
    for (const auto& volume : volumes) {
      if (!volume->IsPresent()) {
        volume->ProbeMedia();
      } else if (volume->IsOutOfDate()) {
        volume->Refresh();
        filesChanged = true;
      }
    }
    for (const auto& volume : volumes) {
      if (volume->IsPresent() || !volume->IsMediaPresent()) continue;
      volume->Mount();
      if (!volume->IsPresent()) continue;
      if (volume->IdentifyMedia()) {
        mounted.push_back(volume->drive);
      } else {
        volume->Reset();  // it has failed meanwhile; the next check tries again
      }
    }
  }
  if (filesGone || filesChanged) TellFilesChanged();
  for (const int drive : removed) listeners.Tell(tFlashNews::VolumeRemoved, drive);
  for (const int drive : mounted) listeners.Tell(tFlashNews::VolumeMounted, drive);
  if (!mounted.empty()) TellFilesChanged();
}

void tVolumeManager::RefreshCardVolumes() {
  {
    tFileSystemGuard guard;
    for (const auto& volume : volumes) volume->Refresh();
    BlockCache().Clear();
  }
  TellFilesChanged();
}

void tVolumeManager::RefreshFile(std::string_view path) {
  {
    tFileSystemGuard guard;
    bool isListed = false;
    for (const auto& volume : volumes) {
      for (const auto& [id, file] : volume->Files()) {
        if (!IsSameInAnyCase(file.path, path)) continue;
        BlockCache().Forget(id, 0, file.size);
        isListed = volume->OpenForReading(*volume->Find(id));
      }
    }
    if (!isListed) {
      for (const auto& volume : volumes) volume->Refresh();
    }
  }
  TellFilesChanged();
}

bool tVolumeManager::UnmountAll() {
  tFileSystemGuard guard;
  bool done = true;
  for (const auto& volume : volumes) {
    tFileWriter::CloseAllOf(*volume);
    if (volume->IsPresent()) done &= volume->Unmount();
  }
  if (!done) DbgPrintf("Power-off: a card did not take all that was written");
  return done;
}

template <class tChange>
tVolumeResult tVolumeManager::ChangeFile(int32_t fileId, tChange change) {
  tVolumeResult result = tVolumeResult::NoFile;
  {
    tFileSystemGuard guard;
    if (tVolume* volume = VolumeOf(fileId)) result = change(*volume, *volume->Find(fileId));
  }
  if (result == tVolumeResult::Done) TellFilesChanged();
  return result;
}

tVolumeResult tVolumeManager::DeleteFile(int32_t fileId) {
  return ChangeFile(fileId,
                    [](tVolume& volume, tStoredFile& file) { return volume.DeleteFile(file); });
}

tVolumeResult tVolumeManager::RenameFile(int32_t fileId, const tString& name) {
  return ChangeFile(
      fileId, [&](tVolume& volume, tStoredFile& file) { return volume.RenameFile(file, name); });
}

tVolumeResult tVolumeManager::SetVolumeLabel(int drive, const tString& label) {
  tVolumeResult result = tVolumeResult::NoVolume;
  {
    tFileSystemGuard guard;
    tVolume* volume = Volume(drive);
    if (volume && volume->IsMounted()) result = volume->SetLabel(label);
  }
  if (result == tVolumeResult::Done) listeners.Tell(tFlashNews::VolumeMounted, drive);
  return result;
}

tVolumeResult tVolumeManager::Format(int drive, const tString& label, tFormat format) {
  tVolumeResult result = tVolumeResult::NoVolume;
  {
    tFileSystemGuard guard;
    tVolume* volume = Volume(drive);
    if (!volume || !volume->IsPresent()) return result;
    result = (volume->*format)(label);
  }
  TellFilesChanged();
  return result;
}
