#include "services/sensors/sonar_control.h"

namespace {
tSonarControl none;
tSonarControl* control = &none;
}  // namespace

tSonarControl& SonarControl() { return *control; }

void SetSonarControl(tSonarControl* sonar) { control = sonar ? sonar : &none; }
