#include "services/sensors/depth_alarms.h"

#include <algorithm>
#include <cmath>

#include "services/alarms/alarm_id.h"
#include "services/sensors/sonar_events.h"
#include "ui/toolkit/system.h"

namespace {

/** The depth must be this much better, in feet, before the alarm ends. */
constexpr float kMargin = 2;

}  // namespace

/** `beyond` is how far the depth is on the wrong side of its limit. */
void tDepthAlarms::tLimit::Check(float beyond) {
  const bool isBack = watch.IsBack(beyond > 0, beyond < -kMargin);
  if (isRaised && isBack) End();
  if (!isRaised && beyond > 0) {
    isRaised = true;
    System().RaiseAlarm(alarm);
  }
}

void tDepthAlarms::tLimit::End() {
  isRaised = false;
  System().ClearAlarm(alarm);
}

void tDepthAlarms::Set(const tSonarAlarmSettings& now) {
  const tSonarAlarmSettings before = std::exchange(settings, now);
  const auto hasChanged = [&](auto on, auto depth) {
    return before.*on && (!(now.*on) || now.*depth != before.*depth);
  };
  using tSettings = tSonarAlarmSettings;
  if (hasChanged(&tSettings::shallowOn, &tSettings::shallowDepth)) shallow.End();
  if (hasChanged(&tSettings::deepOn, &tSettings::deepDepth)) deep.End();
  if (before.zoneOn && !now.zoneOn) System().ClearAlarm(kZoneAlarm);
}

void tDepthAlarms::OnDepth(const tReading& depth) {
  if (!depth.isValid) return;
  if (settings.shallowOn) shallow.Check(settings.shallowDepth - depth.value);
  if (settings.deepOn) deep.Check(depth.value - settings.deepDepth);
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
