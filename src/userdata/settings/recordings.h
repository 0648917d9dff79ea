#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

/** A recording on a card that plays in place of what the unit measures. */
struct tPlayedRecording {
  bool on = false;
  std::int32_t file = -1;  // its id; without one there is nothing to play
  bool movesBoat = true;   // to where it was then

  void Fields(auto& record) { record.Bool(on).Int32(file).Bool(movesBoat); }
};
struct tSonarSimulator : tPlayedRecording {};
inline constexpr tSettingsRecord<tSonarSimulator> kSonarSimulator{
    .number = 8, .onSave = TellOwner<tSonarSimulator>};
struct tRadarSimulator : tPlayedRecording {};
inline constexpr tSettingsRecord<tRadarSimulator> kRadarSimulator{
    .number = 128, .onSave = TellOwner<tRadarSimulator>};

/** How pings are recorded on a card. */
struct tSonarLogSettings {
  bool on = false;
  tString file = "A:\\";
  std::int32_t size = 0;
  std::int16_t blockSize = 2450;  // bytes for a ping
  std::int32_t limit = 60000;     // bytes in a second

  void Fields(auto& record) {
    record.Bool(on).Text(file).Int32(size).Int16(blockSize).Int32(limit);
  }
  void Mend() {
    if (blockSize < 100 || blockSize > 4096) blockSize = tSonarLogSettings().blockSize;
    if (limit < 1) limit = tSonarLogSettings().limit;
  }
};
inline constexpr tSettingsRecord<tSonarLogSettings> kSonarLogSettings{
    .number = 11, .onSave = TellOwner<tSonarLogSettings>};

/** How the radar picture is recorded on a card. */
struct tRadarLogSettings {
  bool on = false;
  tString file = "A:\\";
  std::int32_t begun = 0;  // seconds since 2000
  std::int16_t blockSize = 800;

  void Fields(auto& record) { record.Bool(on).Text(file).Int32(begun).Int16(blockSize); }
  void Mend() {
    if (blockSize < 100 || blockSize > 4096) blockSize = tRadarLogSettings().blockSize;
  }
};
inline constexpr tSettingsRecord<tRadarLogSettings> kRadarLogSettings{
    .number = 126, .onSave = TellOwner<tRadarLogSettings>};
