#include "services/sensors/radar_control.h"

namespace {
tRadarControl none;
tRadarControl* current = &none;
}  // namespace

tRadarControl& RadarControl() { return *current; }
void SetRadarControl(tRadarControl* control) { current = control ? control : &none; }
