#include "n2k/traffic_log.h"

#include <atomic>
#include <cstdio>

#include "core/settings_record.h"
#include "n2k/can/message.h"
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
std::atomic<bool> isOpen = false;

void Close() {
  path.clear();
  isOpen = false;
}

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
  isOpen = !path.empty() && Append({});
  if (!isOpen) Close();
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
  Close();
}

bool IsN2kTrafficLogOpen() { return isOpen; }

std::string TrafficLogLine(const tCanFrame& frame, bool isSent) {
  if (frame.flags & tCanFrame::Error) {
    return std::string("\r\n\t\t\t1 Error Frame(s) ") + (isSent ? "Sent" : "Read") + "\r\n\r\n";
  }
  const tN2kHeader header = tN2kHeader::OfIdentifier(frame.id);
  const auto& d = frame.data;
  std::string letters;
  for (const std::uint8_t byte : d)
    letters += byte >= ' ' && byte <= '~' ? static_cast<char>(byte) : '.';
  char line[80];
  std::snprintf(line, sizeof line,
                "0x%05X\t\t%02X\t%02X  %02X  %02X  %02X  %02X  %02X  %02X  %02X\t%.8s\t%d\r\n",
                header.pgn, header.source, d[0], d[1], d[2], d[3], d[4], d[5], d[6], d[7],
                letters.c_str(), frame.time);
  return line;
}

void WriteN2kTrafficLog(std::string_view lines) {
  tFileSystemGuard guard;
  if (path.empty()) return;
  waiting += lines;
  if (waiting.size() >= kBufferBytes) FlushN2kTrafficLog();
}

void FlushN2kTrafficLog() {
  tFileSystemGuard guard;
  if (!waiting.empty() && !Append(waiting)) Close();
  waiting.clear();
}
