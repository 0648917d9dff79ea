#pragma once

#include "storage/file_copy.h"
#include "storage/flash_listeners.h"

/** Tells the user and the windows what happens to the memory cards, and copies files between them.
 *  For any task. */
class tCardWatcher {
 public:
  struct tCopyProgress {
    std::int32_t fileId = tFileInfo::kNoFile;  // of the copy
    std::int32_t copied = 0;                   // bytes
    std::int32_t total = 0;
    bool ended = false;
    tVolumeResult result = tVolumeResult::Done;
  };

  /** Copies in the background; kCardNoticeEvent tells windows to look at CopyProgress. */
  tVolumeResult CopyFile(std::int32_t source, int drive, std::int32_t& fileId);
  tCopyProgress CopyProgress() const;

  // ---- on the EventGenerator task
  void OnFilesChanged();
  void OnCardInserted(int drive);
  void OnCardRemoved(int drive);
  void OnCopyProgress(const tCopyProgressMessage& now);

 private:
  tCopyProgress copy;  // guarded by the system object's mutex
};

tCardWatcher& CardWatcher();

/** Before the tasks start. */
void StartCardWatcher();
