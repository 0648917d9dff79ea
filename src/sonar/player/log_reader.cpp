#include "sonar/player/log_reader.h"

#include <algorithm>

#include "storage/volume_type.h"

namespace {

/** The unit's own chart is of shallow water: what is deeper is a glitch of its recording. */
constexpr float kDeepestBuiltIn = 100;
constexpr float kUsualBuiltIn = 44.5F;

}  // namespace

bool tSonarLogReader::Open(std::int32_t fileId) {
  Close();
  if (!file.Open(fileId, false)) return false;
  const int volume = file.GetVolumeType();
  isBuiltIn = volume == VolumeTypeBackgroundMap || volume == VolumeTypeInternalFlash;
  return ReadHeader();
}

bool tSonarLogReader::Open(const tRefArray<std::uint8_t>& bytes, bool builtIn) {
  Close();
  file.OpenMemory(bytes, bytes.Size());
  isBuiltIn = builtIn;
  return ReadHeader();
}

bool tSonarLogReader::ReadHeader() {
  const auto read = tSonarLogHeader::Read(file);
  dataStart = file.Position();
  records = read ? (file.Size() - dataStart) / read->recordSize : 0;
  if (records < 1) Close();
  header = read.value_or(tSonarLogHeader());
  last = -1;
  isRewinding = hasTurned = false;
  return IsOpen();
}

std::optional<tLoggedPing> tSonarLogReader::Read(int record) {
  tByteArray bytes(header.recordSize);
  file.Seek(dataStart + record * header.recordSize);
  file.ReadBytes(bytes);
  auto ping = IsOpen() ? DecodePing(header, bytes) : std::nullopt;
  if (ping && isBuiltIn && ping->depth.value > kDeepestBuiltIn) ping->depth.value = kUsualBuiltIn;
  return ping;
}

void tSonarLogReader::Advance() {
  if (isBuiltIn && !isRewinding && records > 1) {
    if (last <= 0) hasTurned = false;
    if (last >= records - 1) hasTurned = true;
  }
  const int next = GoesBackInTime() ? last - 1 : last + 1;
  hasJumped = last < 0 || next < 0 || next >= records;
  last = next < 0 ? records - 1 : next % records;
}

std::optional<tLoggedPing> tSonarLogReader::Next() {
  if (!IsOpen()) return std::nullopt;
  Advance();
  if (auto ping = Read(last)) return ping;
  if (!IsOpen() || last == 0) return std::nullopt;

  records = last--;
  hasTurned &= records > 1;
  Advance();
  return Read(last);
}

void tSonarLogReader::Step(bool forwards, int over) {
  if (IsOpen() && forwards == GoesBackInTime()) {
    last = ((std::max(last, 0) + (forwards ? over : -over)) % records + records) % records;
  }
  hasTurned = false;
  isRewinding = !forwards;
}
