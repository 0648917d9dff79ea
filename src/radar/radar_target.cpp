#include "radar/radar_target.h"

namespace {
tRadarOnMap gQuiet;
tRadarOnMap* gRadar = &gQuiet;
}  // namespace

tRadarOnMap& RadarOnMap() { return *gRadar; }
void SetRadarOnMap(tRadarOnMap* radar) { gRadar = radar ? radar : &gQuiet; }
