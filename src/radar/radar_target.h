#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "core/geo/mercator.h"
#include "core/text/string.h"

/** What the user sees and may change of an echo that the radar follows. */
struct tRadarTargetLabel {
  std::int32_t key = 0;  // no other target has it
  tString name;
  std::int32_t flag = 1;
  std::int32_t symbol = 10002;  // of icon set 0
  std::uint8_t colour = 10;     // of its track, a palette index
};

struct tRadarTarget : tRadarTargetLabel {
  static constexpr int kTrackPoints = 200;

  std::int32_t missed = 0;  // sweeps since it was seen
  /** A ring, from `oldest` to `newest`. */
  std::array<tMercatorPoint, kTrackPoints> track;
  int newest = 0, oldest = 0;

  const tMercatorPoint& Position() const { return track.at(newest); }
};

/** Echoes in grey, row by row from the south. */
struct tRadarMapPicture {
  tMercatorRect place;
  int width = 0, height = 0;
  std::vector<std::uint8_t> samples;
};

/** What maps show of the radar, which enters itself before the tasks start. For any task. */
class tRadarOnMap {
 public:
  virtual ~tRadarOnMap() = default;
  virtual std::vector<tRadarTarget> GetTargets() { return {}; }
  virtual std::optional<tRadarMapPicture> GetMapPicture() { return std::nullopt; }
  /** Maps are then drawn anew every two seconds. */
  virtual bool IsOverlayOn() { return false; }
};

tRadarOnMap& RadarOnMap();
/** Null puts the quiet one back. */
void SetRadarOnMap(tRadarOnMap* radar);
