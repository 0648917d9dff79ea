#pragma once

#include <algorithm>
#include <array>

#include "userdata/settings/radar_picture.h"

// The records that only the radar reads. Saving one applies it.

enum tRadarLevel { kGain, kSeaClutter, kRainClutter, kInterference, kTriggerDelay, kMainBang };
constexpr int kRadarLevelCount = 6;

/** The receiver's controls, each from 0 to the steps that the scanner's model has for it. Without any
 *  gain the sea would look empty: a new unit has half of it. */
struct tRadarLevels {
  std::array<int, kRadarLevelCount> of = {128};

  void Fields(auto& record) { record.Int16(of); }
  void Mend() {
    for (int& level : of) level = std::clamp(level, 0, 255);
  }
};
inline constexpr tSettingsRecord<tRadarLevels> kRadarLevels{.number = 112,
                                                            .onSave = TellOwner<tRadarLevels>};

/** Nothing reads it; it stays in the store as it is. */
struct tRadarSpareColours {
  std::array<std::int32_t, 4> colours = {65280, 40960, 20480, 0};

  void Fields(auto& record) { record.Int32(colours); }
};
inline constexpr tSettingsRecord<tRadarSpareColours> kRadarSpareColours{.number = 114};

struct tRadarColourScheme {
  static constexpr int kCount = 8;
  int index = 0;

  void Fields(auto& record) { record.Int16(index); }
  void Mend() {
    if (index < 0 || index >= kCount) index = 0;
  }
};
inline constexpr tSettingsRecord<tRadarColourScheme> kRadarColourScheme{
    .number = 116, .onSave = TellOwner<tRadarColourScheme>};

/** Of range markers, of bearing lines and of guard zones. */
constexpr int kRadarMarkers = 3;

/** Further than any picture reaches. */
constexpr double kFarthestMarkerNm = 100;

/** A variable range marker (VRM) or an electronic bearing line (EBL). */
struct tRadarMarker {
  int x = 0, y = 0;  // pixels from the boat
  double value = 0;  // nautical miles, or degrees from the bow
  bool isShown = false;

  void Fields(auto& record) { record.Int16(x, y).Double(value).Bool(isShown); }
};

struct tRadarMarkers {
  std::array<tRadarMarker, kRadarMarkers> markers = {};

  void Fields(auto& record) { record.Part(markers[0], markers[1], markers[2]); }

 protected:
  void KeepUpTo(double highest) {
    for (tRadarMarker& marker : markers) {
      if (!(marker.value >= 0 && marker.value <= highest)) marker.value = 0;
    }
  }
};

struct tRadarVrms : tRadarMarkers {
  void Mend() { KeepUpTo(kFarthestMarkerNm); }
};
inline constexpr tSettingsRecord<tRadarVrms> kRadarVrms{.number = 117,
                                                        .onSave = TellOwner<tRadarVrms>};

struct tRadarEbls : tRadarMarkers {
  void Mend() { KeepUpTo(360); }
};
inline constexpr tSettingsRecord<tRadarEbls> kRadarEbls{.number = 118,
                                                        .onSave = TellOwner<tRadarEbls>};

/** A piece of a ring, clockwise. It is only drawn: no alarm watches it. */
struct tRadarGuardZone {
  std::int32_t from = 0, to = 0;  // degrees from the bow
  double innerNm = 0, outerNm = 0;
  bool on = false;

  void Fields(auto& record) { record.Int32(from, to).Double(innerNm, outerNm).Bool(on); }
};

struct tRadarGuardZones {
  std::array<tRadarGuardZone, kRadarMarkers> zones = {};

  void Fields(auto& record) { record.Part(zones[0], zones[1], zones[2]); }
  void Mend() {
    const auto isNear = [](double nm) { return nm >= 0 && nm <= kFarthestMarkerNm; };
    for (tRadarGuardZone& zone : zones) {
      if (!isNear(zone.innerNm) || !isNear(zone.outerNm)) zone = {};
    }
  }
};
inline constexpr tSettingsRecord<tRadarGuardZones> kRadarGuardZones{
    .number = 119, .onSave = TellOwner<tRadarGuardZones>};

/** Lines side by side, to keep a distance from a shore. */
struct tRadarParallelIndex {
  int x = 0, y = 0;          // of the first, in pixels from the boat
  std::int32_t bearing = 0;  // degrees from the bow
  std::int32_t spacing = 0;  // pixels to starboard
  std::int32_t count = 0;
  bool isShown = false;

  void Fields(auto& record) { record.Int16(x, y).Int32(bearing, spacing, count).Bool(isShown); }
  void Mend() { count = std::clamp(count, 0, 600); }
};
inline constexpr tSettingsRecord<tRadarParallelIndex> kRadarParallelIndex{
    .number = 120, .onSave = TellOwner<tRadarParallelIndex>};

/** All that is applied at the moment. */
struct tRadarSettings {
  tRadarColourScheme colours;
  tRadarLevels levels;
  tRadarRange range;
  tRadarInstallation installation;
  tRadarVrms vrms;
  tRadarEbls ebls;
  tRadarGuardZones guardZones;
  tRadarParallelIndex parallelIndex;
  /** The bearing line and range marker that the arrows move. It is not stored. */
  int selectedMarker = 0;
};

/** Loads a record, has it changed and saves it. */
template <class T>
void ChangeRadarSetting(const tSettingsRecord<T>& record, const auto& change) {
  T value = record.Load();
  change(value);
  record.Save(value);
}

inline void CentreRadarPicture() {
  ChangeRadarSetting(kRadarRange, [](tRadarRange& range) { range.offsetX = range.offsetY = 0; });
}

/** 0 to 359. */
constexpr int FoldedDegrees(std::int64_t degrees) {
  return static_cast<int>((degrees % 360 + 360) % 360);
}
