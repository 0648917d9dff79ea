#include "storage/file_copy.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "storage/card_names.h"
#include "storage/fat/fat_record.h"
#include "storage/file_reader.h"
#include "storage/file_system_lock.h"
#include "storage/file_writer.h"
#include "storage/flash_jobs.h"
#include "storage/volume_manager.h"

namespace {

constexpr int32_t kPiece = 32768;

struct tCopy {
  tFileReader from;
  tFileWriter to;
  tMailAddress progress;

  void Tell(int32_t copied, bool ended, tVolumeResult result = tVolumeResult::Done) {
    const auto message = MakeRef<tCopyProgressMessage>();
    if (!message) return;
    message->fileId = to.FileId();
    message->copied = copied;
    message->total = from.Size();
    message->ended = ended;
    message->result = result;
    Send(progress, message);
  }

  void Run() {
    std::vector<uint8_t> piece(kPiece);
    int32_t copied = 0;
    while (copied < from.Size() && !from.IsClosed() && !to.HasFailed()) {
      const auto part = std::span(piece).first(size_t(std::min(kPiece, from.Size() - copied)));
      from.ReadBytes(part);
      to.WriteBytes(part);
      copied += static_cast<int32_t>(part.size());
      if (copied < from.Size()) Tell(copied, false);
    }
    const bool isRead = !from.IsClosed();
    const bool isDone = to.Close() && isRead;
    if (!isDone) VolumeManager().DeleteFile(to.FileId());
    VolumeManager().TellFilesChanged();
    Tell(copied, true, isDone ? tVolumeResult::Done : tVolumeResult::Failed);
  }
};

}  // namespace

tVolumeResult StartFileCopy(int32_t source, int drive, const tMailAddress& progress,
                            int32_t& fileId) {
  fileId = tFileInfo::kNoFile;
  const auto copy = std::make_shared<tCopy>();
  copy->progress = progress;
  if (!copy->from.Open(source, false)) return tVolumeResult::NoFile;
  tNewFile file;
  {
    tFileSystemGuard guard;
    const tVolume* from = VolumeManager().VolumeOf(source);
    tVolume* to = VolumeManager().Volume(drive);
    if (!from) return tVolumeResult::NoFile;
    if (!to || !to->IsMounted()) return tVolumeResult::NoVolume;
    const tFileInfo& original = from->Files().at(source);
    if (original.size == tFileInfo::kLongest) return tVolumeResult::TooLong;
    if (to->GetInfo().freeBytes < original.size) return tVolumeResult::Full;
    // A copy may be deleted, first of all by us when it fails.
    const int attributes = original.attributes & ~kFatReadOnly;
    // PCs give names that the unit would not.
    file = {LegalCardName(original.name), original.fileType, original.time, attributes,
            original.size};
  }
  const tVolumeResult result = copy->to.Create(drive, file);
  if (result != tVolumeResult::Done) return result;
  fileId = copy->to.FileId();
  AddFlashJob([copy] { copy->Run(); });
  return tVolumeResult::Done;
}
