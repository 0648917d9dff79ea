#include "recordings/block_recorder.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "core/text/translate.h"
#include "core/trace.h"
#include "nav/gps/gps.h"
#include "recordings/log_path.h"
#include "services/alarms/alarm_id.h"
#include "storage/card_names.h"
#include "storage/fat/fat_files.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"

namespace {

/** Cards are quickest with whole blocks. */
constexpr int kCardBlock = 8192;
/** A card with less did not fail: the next records found no room. */
constexpr int kFullCard = 2 * kCardBlock;

void MakeFolderOf(const tString& path) {
  tString folder = path;
  folder.Truncate(std::max(path.ReverseFindChar('\\'), 0));
  if (!FatIsDirectory(folder.ToUtf8())) FatMkdir(folder.ToUtf8());
}

}  // namespace

bool tBlockRecorder::IsRecording() const {
  std::lock_guard guard(mutex);
  return handle >= 0;
}

bool tBlockRecorder::Open() {
  FatSetDateTime(tDateTime(GPS().Local()));
  MakeFolderOf(path);
  handle = FatOpen(path.ToUtf8(), kFatWrite | kFatCreate | kFatTruncate);
  if (handle < 0) return false;
  tFlashProxy().RefreshFile(path.ToUtf8());
  waiting = Header();
  size = std::ssize(waiting);
  return true;
}

bool tBlockRecorder::WriteWaiting(std::size_t count) {
  const auto bytes = static_cast<std::int32_t>(count);
  if (bytes > 0 && FatWrite(handle, waiting.data(), bytes) != bytes) {
    waiting.clear();
    return false;
  }
  waiting.erase(waiting.begin(), waiting.begin() + bytes);
  return true;
}

void tBlockRecorder::Close() {
  if (handle < 0) return;
  WriteWaiting(waiting.size());
  FatClose(std::exchange(handle, -1));
  tFlashProxy().RefreshFile(path.ToUtf8());
}

void tBlockRecorder::Record(bool on, const tString& to) {
  std::lock_guard guard(mutex);
  Close();
  path = to;
  if (!on || Open()) return;
  TellFailure();
  SaveState(false, to);
  Shell().NotifyDisplaySettingsChanged();
}

void tBlockRecorder::Stop() {
  std::lock_guard guard(mutex);
  if (handle < 0) return;
  Close();
  SaveState(false, tString(path));
  Shell().NotifyDisplaySettingsChanged();
}

/** The card takes no more. */
void tBlockRecorder::GiveUp() {
  TellFailure();
  Stop();
}

/** Of a card that was pulled the user knows. */
void tBlockRecorder::TellFailure() const {
  const tVolumeInfo card = tFlashProxy().GetVolumeInfo(Drive());
  if (!card.present || !card.mounted) return;
  const bool isFull = card.freeBytes < kFullCard && !FatHasFailed(Drive());
  System().RaiseAlarm(kCardFullAlarm, WithoutFolders(path) + "\n" +
                                          (isFull ? Tr("Insufficient space on selected drive")
                                                  : Tr("Unable to open file for write.")));
}

void tBlockRecorder::Flush() {
  std::lock_guard guard(mutex);
  if (handle < 0) return;
  if (!WriteWaiting(waiting.size()) || !FatFlush(handle)) return GiveUp();
  tFlashProxy().RefreshFile(path.ToUtf8());  // whoever looks sees it grow
}

void tBlockRecorder::Write(std::span<const std::uint8_t> record) {
  std::lock_guard guard(mutex);
  if (handle >= 0 && size + std::ssize(record) >= longestFile) {
    if (FreeBytes() < std::ssize(waiting) + std::ssize(record)) return GiveUp();
    const tString next = NextLogName(path);
    DbgPrintf("Opening new log file: %s", next.ToUtf8().c_str());
    SaveState(true, next);
    Shell().NotifyDisplaySettingsChanged();
  }
  if (handle < 0) return;

  waiting.insert(waiting.end(), record.begin(), record.end());
  size += std::ssize(record);
  const auto begun = static_cast<std::size_t>(size % kCardBlock);
  if (waiting.size() > begun && !WriteWaiting(waiting.size() - begun)) GiveUp();
}

int tBlockRecorder::Drive() const { return SplitLogPath(path).drive; }

std::int64_t tBlockRecorder::FreeBytes() const {
  return tFlashProxy().GetVolumeInfo(Drive()).freeBytes;
}

std::int64_t tBlockRecorder::BytesPerSecond(int drive) {
  std::lock_guard guard(mutex);
  return handle >= 0 && Drive() == drive ? OwnBytesPerSecond() : 0;
}

int tBlockRecorder::SecondsLeft() {
  std::unique_lock guard(mutex);
  if (handle < 0) return kEndless;
  const int drive = Drive();
  const tVolumeInfo card = tFlashProxy().GetVolumeInfo(drive);
  if (!card.mounted) return kEndless;  // it was taken out, and is not full
  guard.unlock();                      // the others have locks of their own
  const std::int64_t rate = std::max<std::int64_t>(LoggedBytesPerSecond(drive), 1);
  return static_cast<int>(std::min<std::int64_t>(card.freeBytes / rate, kEndless));
}
