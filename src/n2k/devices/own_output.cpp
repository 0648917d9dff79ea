#include "n2k/devices/own_output.h"

#include "n2k/can/standard_messages.h"
#include "n2k/data/computed_values.h"
#include "n2k/devices/device_manager.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/own_sensors.h"
#include "services/sensors/sonar_member.h"
#include "userdata/settings/nav_destination.h"

void tOwnOutput::Send() {
  const auto guard = Guard();
  SendNavigation();
  if (!MayTellSonar()) return;
  const tSonarMember& sonar = SonarMember();
  if (sonar.depth.isValid) N2kSend(DepthMessage(sonar.depth.value, sonar.calibration.keelOffset));
  const auto speed = OwnSensors().sonar.values.Reading(DataIdent(kSpeedData, kThroughWater));
  if (speed && MayTellSonar(tWaterSensor::SpeedSensor)) N2kSend(SpeedMessage(speed));
}

void tOwnOutput::SendNavigation() {
  const auto of = [](int type, int kind = 0) {
    return GetInternalDataValue(DataIdent(type, kind));
  };
  const tDataValue offCourse = of(kOffCourseData);
  // The real boat's autopilot shall neither follow a simulated one nor steer by an anchor.
  const bool isLed = !Present().nav.fix.simulated && !kNavDestination.Load().IsAtAnchor();
  if (!offCourse.IsValid() || !isLed) {
    if (lastOffCourse && N2kSend(CrossTrackMessage(*lastOffCourse, true))) lastOffCourse.reset();
    return;
  }
  lastOffCourse = offCourse.value;
  N2kSend(CrossTrackMessage(offCourse.value, false));
  N2kSend(NavigationDataMessage({.distance = of(kDistanceData).value,
                                 .legCourse = of(kLegCourseData).value,
                                 .bearing = of(kBearingData).value,
                                 .closingSpeed = of(kSpeedData, kClosingSpeed).value}));
}
