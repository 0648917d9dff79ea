#include "bench/outing/logs.h"

#include <algorithm>
#include <cmath>

#include "radar/logs/radar_player.h"
#include "sonar/player/log_reader.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"

namespace {

/** A log that has become too long goes on in a file whose name sorts behind its own. */
std::vector<tFileInfo> FilesOf(int type, const std::string& name) {
  const tFlashProxy flash;
  std::vector<tFileInfo> files;
  for (int i = 0; i < flash.GetFileCount(); ++i) {
    const tFileInfo file = flash.GetFileInfo(i);
    const bool isMeant = file.fileType == type && file.name.ToUtf8().find(name) != name.npos;
    if (isMeant && file.size > 0) files.push_back(file);
  }
  std::ranges::sort(files, {}, [](const tFileInfo& file) { return file.name.ToUtf8(); });
  return files;
}

template <class tHeader>
int RecordsOf(const tFileInfo& file, auto tHeader::*recordSize) {
  tFileReader reader;
  const auto header = reader.Open(file.fileId, false) ? tHeader::Read(reader) : std::nullopt;
  return header ? (reader.Size() - reader.Position()) / (*header).*recordSize : -1;
}

/** The players begin again at a damaged record, which shows in the time and in the angle. */
bool PlaySonarLog(const tFileInfo& file, tPlayedLogs& played) {
  const int records = RecordsOf(file, &tSonarLogHeader::recordSize);
  tSonarLogReader log;
  if (records < 1 || !log.Open(file.fileId)) return records == 0;
  std::uint32_t ms = 0;
  for (int i = 0; i < records; ++i, ++played.pings) {
    const auto ping = log.Next();
    if (!ping || ping->ms < ms || (i > 0 && log.HasJumped())) return false;
    ms = *ping->ms;
  }
  return true;
}

class tSweep {
 public:
  bool Play(const tFileInfo& file, tPlayedLogs& played) {
    const int records = RecordsOf(file, &tRadarLogHeader::blockSize);
    tRadarPlayer log;
    if (records < 1 || !log.Open(file.fileId)) return records == 0;
    for (int i = 0; i < records; ++i) {
      const auto record = log.Next();
      if (!record) return false;
      if (const auto* fix = std::get_if<tRadarNavRecord>(&*record)) {
        played.fixes += std::exchange(position, fix->boat.position) != fix->boat.position;
      } else if (!Follow(std::get<tRadarSpoke>(*record), played)) {
        return false;
      }
    }
    return true;
  }

 private:
  bool Follow(const tRadarSpoke& spoke, tPlayedLogs& played) {
    const auto now = static_cast<int>(std::lround(spoke.angle * kDegreesPerRadian));
    if (played.spokes++ > 0 && now != (degrees + 1) % 360) return false;
    degrees = now;
    if (degrees % 90 != 45) return true;
    auto& [samples, since] = quarters[degrees / 90];
    if (std::exchange(samples, spoke.samples) != spoke.samples) since = played.spokes;
    played.longestStill = std::max(played.longestStill, played.spokes - since);
    return true;
  }

  tMercatorPoint position;
  int degrees = 0;
  std::array<std::pair<tByteArray, std::int64_t>, 4> quarters = {};
};

}  // namespace

tPlayedLogs PlayLogs(const std::string& name) {
  tPlayedLogs played;
  const auto note = [&](const tFileInfo& file, bool isWhole) {
    ++played.files;
    if (!isWhole) played.fault += file.name.ToUtf8() + " does not play to its end. ";
  };
  for (const tFileInfo& file : FilesOf(kSonarLogFile, name)) note(file, PlaySonarLog(file, played));
  tSweep sweep;
  for (const tFileInfo& file : FilesOf(kRadarLogFile, name)) note(file, sweep.Play(file, played));
  return played;
}
