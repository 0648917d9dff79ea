#include "n2k/traffic_log.h"

#include <string>

#include "core/settings_record.h"
#include "services/eventgen/event_generator.h"
#include "storage/fat/fat_files.h"
#include "storage/file_system_lock.h"
#include "storage/volume_manager.h"
#include "ui/shell/unit_steps.h"

namespace {

constexpr std::size_t kBufferBytes = 8192;
constexpr int kCardDrives = 2;

struct tTrafficLogSettings {
  bool on = false;
  void Fields(auto& record) { record.Bool(on); }
};
constexpr tSettingsRecord<tTrafficLogSettings> kSettings{
    .number = 124, .whenMissing = tSettingsRecord<tTrafficLogSettings>::Leave};

// Guarded by the file system lock.
std::string path;  // empty while the log is closed
std::string waiting;

bool Append(std::string_view lines) {
  const int file = FatOpen(path, kFatWrite | kFatAppend | kFatCreate);
  if (file < 0) return false;
  const auto size = static_cast<int32_t>(lines.size());
  const bool written = FatWrite(file, lines.data(), size) == size;
  return FatClose(file) == 0 && written;
}

void Open() {
  if (!path.empty()) return;
  for (int drive = 0; drive < kCardDrives && path.empty(); ++drive) {
    if (FatCheckDrive(drive))
      path = std::string(1, static_cast<char>('A' + drive)) + ":\\DebugNMEA2k.txt";
  }
  if (!path.empty() && !Append({})) path.clear();
}

}  // namespace

void AddN2kTrafficLog() {
  EventGenerator().startUp.Add(
      {tStartUpStep::Cards, {tComponent::DataStorage, tComponent::Flash}, {}, [] {
         StartN2kTrafficLog();
       }});
  AddUnitStep(tUnitMoment::PowerOffBegins, FlushN2kTrafficLog);
}

bool StartN2kTrafficLog() {
  const bool on = kSettings.Load().on;
  tFileSystemGuard guard;
  if (on) Open();
  return on;
}

void EnableN2kTrafficLog(bool on) {
  kSettings.Save({on});
  tFileSystemGuard guard;
  if (on) return Open();
  FlushN2kTrafficLog();
  if (!path.empty()) VolumeManager().RefreshFile(path);
  path.clear();
}

void WriteN2kTrafficLog(std::string_view lines) {
  tFileSystemGuard guard;
  if (path.empty()) return;
  waiting += lines;
  if (waiting.size() >= kBufferBytes) FlushN2kTrafficLog();
}

void FlushN2kTrafficLog() {
  tFileSystemGuard guard;
  if (!waiting.empty() && !Append(waiting)) path.clear();
  waiting.clear();
}
