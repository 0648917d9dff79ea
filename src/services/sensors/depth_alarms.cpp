#include "services/sensors/depth_alarms.h"

#include <algorithm>
#include <cmath>

#include "services/alarms/alarm_id.h"
#include "services/sensors/sonar_events.h"
#include "ui/toolkit/system.h"

namespace {

constexpr float kMargin = 2;  // feet

}  // namespace

void tDepthAlarms::Set(const tSonarAlarmSettings& now) {
  using tSettings = tSonarAlarmSettings;
  const tSettings before = std::exchange(settings, now);
  if (IsWatchOver(before, now, &tSettings::shallowOn, &tSettings::shallowDepth)) {
    shallow.End(isShallow);
  }
  if (IsWatchOver(before, now, &tSettings::deepOn, &tSettings::deepDepth)) deep.End(isDeep);
  if (before.zoneOn && !now.zoneOn) System().ClearAlarm(kZoneAlarm);
}

void tDepthAlarms::BeginAnew() {
  if (isShallow) shallow.End(isShallow);
  if (isDeep) deep.End(isDeep);
}

void tDepthAlarms::OnDepth(const tReading& depth) {
  if (!depth.isValid) return;
  const float feet = depth.value;
  if (settings.shallowOn) {
    const float limit = settings.shallowDepth;
    // Half the water is twice the danger. Aground there is no worse.
    shallow.Check(isShallow, feet < limit ? 1 / std::max(0.0F, feet) : 0, feet > limit + kMargin);
  }
  if (settings.deepOn) {
    const float limit = settings.deepDepth;
    deep.Check(isDeep, feet > limit ? 1 : 0, feet < limit - kMargin);
  }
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
