#pragma once

#include <atomic>

/** What the arrows do on the radar page. */
enum class tRadarPageMode {
  Normal = 0,
  MoveMarkers = 1,  // bearing line and range marker
  MovePicture = 2,
  AlignHeading = 3,
};
inline std::atomic<tRadarPageMode> gRadarPageMode{tRadarPageMode::Normal};
