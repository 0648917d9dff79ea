#include "radar/radar_page_mode.h"

#include <atomic>

namespace {
std::atomic<tRadarPageMode> current = tRadarPageMode::Normal;
}

tRadarPageMode GetRadarPageMode() { return current; }
void SetRadarPageMode(tRadarPageMode mode) { current = mode; }

void EndEblVrmMode() {
  if (current == tRadarPageMode::MoveMarkers) current = tRadarPageMode::Normal;
}
