#pragma once

#include "kernel/mailbox.h"
#include "storage/file_info.h"

/** How far a copy is. The last one tells how it ended. */
struct tCopyProgressMessage : tMessageOf<tComponent::Flash, 30> {
  int32_t fileId = tFileInfo::kNoFile;  // of the copy
  int32_t copied = 0;                   // bytes
  int32_t total = 0;
  bool ended = false;
  /** Anything but Done: the copy could not be made, and is gone again. */
  tVolumeResult result = tVolumeResult::Done;
};

/** Copies a file to another drive under its own name, in the background. `fileId` is the new file's;
 *  tCopyProgressMessages go to `progress`. Anything but Done: nothing was begun. */
tVolumeResult StartFileCopy(int32_t source, int drive, const tMailAddress& progress,
                            int32_t& fileId);
