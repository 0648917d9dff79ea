#include "sonar/logs/block_recorder.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "core/trace.h"
#include "nav/gps/gps.h"
#include "sonar/logs/log_path.h"
#include "storage/fat/fat_files.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/shell.h"

namespace {

/** Cards are quickest with whole blocks. */
constexpr std::size_t kCardBlock = 8192;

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

void tBlockRecorder::Flush() {
  std::lock_guard guard(mutex);
  if (handle >= 0 && !(WriteWaiting(waiting.size()) && FatFlush(handle))) Stop();
}

void tBlockRecorder::Write(std::span<const std::uint8_t> record) {
  std::lock_guard guard(mutex);
  if (handle >= 0 && size + std::ssize(record) >= longestFile) {
    if (RoomFor(static_cast<int>(record.size())) == 0) return Stop();
    const tString next = NextLogName(path);
    DbgPrintf("Opening new log file: %s", next.ToUtf8().c_str());
    SaveState(true, next);
    Shell().NotifyDisplaySettingsChanged();
  }
  if (handle < 0) return;

  waiting.insert(waiting.end(), record.begin(), record.end());
  size += std::ssize(record);
  const auto begun = static_cast<std::size_t>(size % kCardBlock);
  if (waiting.size() > begun && !WriteWaiting(waiting.size() - begun)) Stop();
}

std::int64_t tBlockRecorder::RoomFor(int recordSize) const {
  std::lock_guard guard(mutex);
  const std::int64_t free = tFlashProxy().GetVolumeInfo(SplitLogPath(path).drive).freeBytes;
  return std::max<std::int64_t>(free - std::ssize(waiting), 0) / recordSize;
}
