#pragma once

#include <functional>
#include <vector>

#include "kernel/service_proxy.h"
#include "storage/file_copy.h"
#include "storage/flash_listeners.h"

/** The drives and their files for everybody, from any task. Drives are numbered from 0, which is A;
 *  files have ids, which stay the same as long as their medium is in the drive.
 *
 *      for (const tFileInfo& file : tFlashProxy().Files()) {
 *        if (file.fileType == kSonarLogFile) ...
 *      }
 *
 *  The contents of files go through tFileReader and tFileWriter. */
class tFlashProxy : public tServiceProxy {
 public:
  tFlashProxy() : tServiceProxy(tComponent::Flash) {}

  // ---- drives
  int GetVolumeCount() const;
  tVolumeInfo GetVolumeInfo(int drive) const;
  /** Empty when there is no such drive, or nothing in it. */
  tString GetVolumeLabel(int drive) const;
  /** Guarded drives take files only after they got their number. */
  bool UnlockWrites(int drive, uint32_t number) const;
  void SetMediaCheckSuspended(bool suspended) const;
  /** Lists the files of all cards again. */
  void RefreshVolumes() const;
  /** The same for one file of a card ("A:\\Sonar\\Day 1.slg") that was written through fat_files.h. */
  void RefreshFile(std::string_view path) const;

  // ---- files
  /** Those of all drives as they are at one moment, in the order of the drives. */
  std::vector<tFileInfo> Files() const;
  std::vector<tFileInfo> FilesOn(int drive) const;
  int GetFileCount() const;
  /** The n-th file of all drives; without an id when there is none. */
  tFileInfo GetFileInfo(int n) const;
  tFileInfo GetFileInfoById(int32_t fileId) const;
  bool ValidateName(int drive, const tString& name) const;
  /** Up to `count` bytes from `offset` on; none when nothing can be read there. */
  std::vector<uint8_t> ReadFileRange(int32_t fileId, int32_t offset, int32_t count) const;
  /** In the background: file_copy.h. */
  tVolumeResult CopyFile(int32_t source, int drive, const tMailAddress& progress,
                         int32_t& fileId) const {
    return StartFileCopy(source, drive, progress, fileId);
  }

  // ---- what takes longer. The caller waits while the FlashProgrammer task does it; the tasks of
  // the service itself may not.
  tVolumeResult DeleteFile(int32_t fileId);
  tVolumeResult RenameFile(int32_t fileId, const tString& name);
  tVolumeResult SetVolumeLabel(int drive, const tString& label);
  /** Erases a card. */
  tVolumeResult FormatVolume(int drive, const tString& label);
  tVolumeResult FormatBlockStore(int drive, const tString& label);

  // ---- news: a tFlashNotice with the tag, at once for what is there already
  void RegisterFileListener(int32_t tag, const tMailAddress& mailbox) const;
  void UnregisterFileListener(int32_t tag, const tMailAddress& mailbox) const;
  void RegisterVolumeListener(int32_t tag, const tMailAddress& mailbox) const;
  void UnregisterVolumeListener(int32_t tag, const tMailAddress& mailbox) const;
  void RegisterRemovalListener(int32_t tag, const tMailAddress& mailbox) const;
  void UnregisterRemovalListener(int32_t tag, const tMailAddress& mailbox) const;

  // ---- a file that the service writes in the background, piece by piece
  tVolumeResult CreateFile(int drive, const tNewFile& file, int32_t& fileId) const;
  /** Returns at once as long as few pieces wait. */
  tVolumeResult WriteData(int32_t fileId, std::vector<uint8_t> bytes);
  /** What was written so far reaches the medium. */
  void FlushWriter(int32_t fileId) const;
  /** Done when all that was written is on the medium. */
  tVolumeResult CloseWriter(int32_t fileId);

 private:
  tVolumeResult Run(std::function<tVolumeResult()> work);
};
