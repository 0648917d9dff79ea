#include "services/sensors/depth_alarms.h"

#include <algorithm>
#include <cmath>

#include "services/alarms/alarm_id.h"
#include "services/sensors/sonar_events.h"
#include "ui/toolkit/system.h"

namespace {

/** The depth must be this much better, in feet, before the alarm ends. */
constexpr float kMargin = 2;

/** `beyond` is how far the depth is on the wrong side of its limit. */
void CheckLimit(int alarm, float beyond, bool& isRaised) {
  if (!isRaised && beyond > 0) {
    isRaised = true;
    System().RaiseAlarm(alarm);
  } else if (isRaised && beyond < -kMargin) {
    isRaised = false;
    System().ClearAlarm(alarm);
  }
}

void SwitchOff(int alarm, bool& isRaised) {
  isRaised = false;
  System().ClearAlarm(alarm);
}

}  // namespace

void tDepthAlarms::Set(const tSonarAlarmSettings& now) {
  const tSonarAlarmSettings before = std::exchange(settings, now);
  if (before.shallowOn && !now.shallowOn) SwitchOff(kShallowAlarm, isShallow);
  if (before.deepOn && !now.deepOn) SwitchOff(kDeepAlarm, isDeep);
  if (before.zoneOn && !now.zoneOn) System().ClearAlarm(kZoneAlarm);
}

void tDepthAlarms::OnDepth(const tReading& depth) {
  if (!depth.isValid) return;
  if (settings.shallowOn) CheckLimit(kShallowAlarm, settings.shallowDepth - depth.value, isShallow);
  if (settings.deepOn) CheckLimit(kDeepAlarm, depth.value - settings.deepDepth, isDeep);
}

void tDepthAlarms::OnPing(const tSonarPing& ping) {
  if (!settings.zoneOn) return;
  if (HasEchoBetween(ping, settings.zoneTop, settings.zoneBottom)) {
    System().RaiseAlarm(kZoneAlarm);
  } else {
    System().ClearAlarm(kZoneAlarm);
  }
}

bool HasEchoBetween(const tSonarPing& ping, float top, float bottom) {
  const float span = ping.lowerLimit - ping.upperLimit;
  if (!(span > 0)) return false;
  const auto count = static_cast<float>(ping.samples.size());
  const auto sample = [&](float depth) {
    const float place = std::round((depth - ping.upperLimit) * count / span);
    return ping.samples.begin() + static_cast<std::ptrdiff_t>(std::clamp(place, 0.0F, count));
  };
  return sample(top) < sample(bottom) &&
         std::any_of(sample(top), sample(bottom),
                     [&](std::uint8_t strength) { return strength >= ping.threshold; });
}
