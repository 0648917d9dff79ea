#include "nav/gps/gps_clock.h"

#include <cmath>
#include <cstdlib>

#include "host/clock.h"
#include "nav/gps/daylight_rules.h"

namespace {

/** To the nearest quarter of an hour, which all zones keep, within 15 hours of UTC: entering the
 *  wrong day moves nobody round the earth. */
std::int32_t ZoneOf(std::int32_t offset) {
  constexpr double kQuarter = 900;
  constexpr std::int32_t kWidest = 15 * 3600;
  offset = static_cast<std::int32_t>(std::lround(offset / kQuarter) * kQuarter) % kSecondsPerDay;
  if (offset > kWidest) return offset - kSecondsPerDay;
  if (offset < -kWidest) return offset + kSecondsPerDay;
  return offset;
}

}  // namespace

std::optional<std::int32_t> ReceiverTime(const tDateTime& said) {
  // Receivers that have not heard the date yet begin somewhere before, which two digits of a
  // year may turn into the end of this century: beyond what the clock can hold.
  constexpr int kFirstYear = 2002, kLastYear = 2067;
  if (said.year < kFirstYear || said.year > kLastYear) return std::nullopt;
  // Old ones count 1,024 weeks and begin again. A recording is hardly ever as old as that to the day.
  constexpr std::int32_t kRound = 1024 * 7 * kSecondsPerDay;
  constexpr std::int32_t kTolerance = 2 * kSecondsPerDay;
  const std::int32_t time = said.ToSeconds();
  const std::int64_t behind = host::TheClock().UtcSeconds() - time;
  return std::abs(behind - kRound) <= kTolerance ? time + kRound : time;
}

tGpsClock::tGpsClock() : pcOffset(host::TheClock().ZoneOffset()) {
  utc.Set(static_cast<std::int32_t>(host::TheClock().UtcSeconds()));
}

void tGpsClock::LoadZone() {
  zone = kZoneOffset.LoadStored();
  daylight = kTimeZoneSettings.Load();
}

std::int32_t tGpsClock::LocalAt(std::int32_t utc) const {
  if (!zone) return utc + pcOffset;
  const std::int32_t standard = utc + zone->seconds;
  return standard + DaylightSaving(daylight, tDateTime(standard));
}

std::int32_t tGpsClock::OffsetAt(std::int32_t local) const {
  return zone ? zone->seconds + SummerTimeAt(local) : pcOffset;
}

std::int32_t tGpsClock::SummerTimeAt(std::int32_t local) const {
  constexpr std::int32_t kSummerTime = 3600;
  return DaylightSaving(daylight, tDateTime(local - kSummerTime));
}

void tGpsClock::SetLocal(std::int32_t local) {
  zone = {0, !isFromReceiver};
  FindZone(local);
}

void tGpsClock::SetZone(std::int32_t ahead) {
  zone = {ahead, false};
  KeepZone();
}

void tGpsClock::KeepZone() const {
  kZoneOffset.Save(*zone);
  kZoneOffset.Commit();
}

/** By the time that it is there. */
void tGpsClock::FindZone(std::int32_t local) {
  // With a receiver the date is its own, and only the time of day counts.
  const std::int32_t today = zone->isRough ? local : Utc() + ZoneOf(local - Utc());
  zone->seconds = local - SummerTimeAt(today) - Utc();
  if (!zone->isRough) zone->seconds = ZoneOf(zone->seconds);
  KeepZone();
}

void tGpsClock::OnReceiverTime(const tDateTime& time, bool isEstimate) {
  const auto said = ReceiverTime(time);
  if (!said) return;
  const std::int32_t now = *said;
  const std::int32_t local = Local();
  if (!isFromReceiver) utc.Set(now);
  isFromReceiver = true;
  if (zone && zone->isRough) {
    zone->isRough = false;
    FindZone(local);
  }
  if (isEstimate) return;

  constexpr std::int32_t kMostSlewed = 2;  // seconds; beyond that the clock jumps
  constexpr int kSlewMs = 50;
  const std::int64_t ahead = std::int64_t{now} - Utc();
  if (std::abs(ahead) > kMostSlewed) {
    utc.Set(now);
  } else if (ahead != 0) {
    Advance(ahead > 0 ? kSlewMs : -kSlewMs);
  }
}
