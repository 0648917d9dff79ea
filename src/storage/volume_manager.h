#pragma once

#include <array>
#include <atomic>
#include <memory>

#include "storage/flash_listeners.h"
#include "storage/volume.h"

/** The drives A to D: notices when media are exchanged, mounts them and finds their files. Any task
 *  may call; windows and services do it through tFlashProxy (flash_proxy.h). What is asked of a
 *  medium runs on the caller's task and may take long. */
class tVolumeManager {
 public:
  static constexpr int kDrives = 4;
  tVolumeManager();

  /** Null when there is no such drive. Whoever goes on with what these two give holds the file
   *  system lock. */
  tVolume* Volume(int drive) const;
  /** The drive that has the file, or null. */
  tVolume* VolumeOf(int32_t fileId) const;

  /** Once a second: lets go of media that are gone and mounts new ones. */
  void MediaCheck();
  /** Whoever tests the card readers wants them for himself. */
  void SetMediaCheckSuspended(bool suspended) { checksSuspended = suspended; }
  /** Lists the files of all cards again. */
  void RefreshCardVolumes();
  /** The same for one file of a card, which was written through fat_files.h. */
  void RefreshFile(std::string_view path);
  /** Everything written reaches its medium, also what still waits in open writers. For the
   *  power-off; false when a medium did not take it. */
  bool UnmountAll();

  tVolumeResult DeleteFile(int32_t fileId);
  tVolumeResult RenameFile(int32_t fileId, const tString& name);
  tVolumeResult SetVolumeLabel(int drive, const tString& label);
  tVolumeResult FormatVolume(int drive, const tString& label) {
    return Format(drive, label, &tVolume::Format);
  }
  tVolumeResult FormatBlockStore(int drive, const tString& label) {
    return Format(drive, label, &tVolume::FormatBlockStore);
  }

  /** The list of files has been there once; who asks for news later gets them at once. */
  bool IsReady() const { return ready; }
  void TellFilesChanged();

  tFlashListeners listeners;

 private:
  template <class tChange>
  tVolumeResult ChangeFile(int32_t fileId, tChange change);
  using tFormat = tVolumeResult (tVolume::*)(const tString& label);
  tVolumeResult Format(int drive, const tString& label, tFormat format);

  std::array<std::unique_ptr<tVolume>, kDrives> volumes;
  std::atomic<bool> checksSuspended = false;
  std::atomic<bool> ready = false;
};

tVolumeManager& VolumeManager();
