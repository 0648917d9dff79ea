#include "nav/gps/gps_clock.h"

#include <cmath>
#include <cstdlib>
#include <utility>

#include "host/clock.h"
#include "nav/gps/daylight_rules.h"

namespace {

constexpr std::int32_t kSummerTime = 3600;

std::int32_t ToNearest(std::int32_t unit, std::int32_t seconds) {
  return static_cast<std::int32_t>(std::lround(static_cast<double>(seconds) / unit)) * unit;
}

/** Which all zones keep. */
constexpr std::int32_t kQuarterHour = 900;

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

tGpsClock::tGpsClock() { utc.Set(static_cast<std::int32_t>(host::TheClock().UtcSeconds())); }

void tGpsClock::LoadZone() {
  const tZoneOffset stored =
      kZoneOffset.LoadStored().value_or(tZoneOffset{.source = tZoneOffset::Pc});
  MoveUtc(stored.utcMoved - zone.utcMoved);
  zone = stored;
  daylight = kTimeZoneSettings.Load();
}

void tGpsClock::MoveUtc(std::int32_t by) {
  if (by == 0) return;
  utc.Set(Utc() + by);
  zone.utcMoved += by;
}

std::int32_t tGpsClock::LocalAt(std::int32_t utc) const {
  if (!IsZoneKnown()) return utc + host::TheClock().ZoneOffset(utc);
  const std::int32_t standard = utc + zone.seconds;
  return standard + DaylightSaving(daylight, tDateTime(standard), zone.seconds);
}

std::int32_t tGpsClock::OffsetAt(std::int32_t local) const {
  if (IsZoneKnown()) return zone.seconds + SummerTimeAt(local, zone.seconds);
  host::Clock& pc = host::TheClock();
  // In the hour that a clock change leaves out or repeats, the clock of before counts.
  const std::int32_t before = pc.ZoneOffset(local - kSecondsPerDay);
  return pc.ZoneOffset(local - pc.ZoneOffset(local - before));
}

std::int32_t tGpsClock::SummerTimeAt(std::int32_t local, std::int32_t standardAhead) const {
  return DaylightSaving(daylight, tDateTime(local - kSummerTime), standardAhead);
}

/** Whoever enters the time of another zone may need yesterday's date or tomorrow's for it. Otherwise
 *  the whole days between, which are told in seconds, are what he has set. */
std::int32_t tGpsClock::DaysFromToday(std::int32_t local) const {
  constexpr std::int32_t kAlmostDay = 22 * 3600;
  const std::int32_t ahead = local - Utc(), change = local - Local();
  const auto isZone = [](std::int32_t offset) { return std::abs(offset) <= tZoneOffset::kWidest; };
  // A receiver knows the date: who sets another has crossed the date line.
  if (isZone(ahead) && (isFromReceiver || std::abs(change) < kAlmostDay)) return 0;
  const std::int32_t days = ToNearest(kSecondsPerDay, change), rest = ahead - days;
  return isZone(rest) ? days : days + (rest > 0 ? kSecondsPerDay : -kSecondsPerDay);
}

bool tGpsClock::IsOtherZone(std::int32_t local) const {
  return std::abs(local - DaysFromToday(local) - Local()) >= kSummerTime / 2;
}

void tGpsClock::SetLocal(std::int32_t local) {
  const std::int32_t days = DaysFromToday(local);
  const bool isOtherZone = IsOtherZone(local);
  if (isFromReceiver) {
    local -= days;  // it knows the date
  } else if (days != 0) {
    const std::int32_t sameHour = Local() + days;  // which may be summer there, and winter here
    MoveUtc(sameHour - OffsetAt(sameHour) - Utc());
  }
  const std::int32_t ahead = local - Utc(), change = local - Local();
  if (isOtherZone) {
    const std::int32_t standard = ahead - SummerTimeAt(local, ahead - kSummerTime);
    zone.seconds = isFromReceiver ? ToNearest(kQuarterHour, standard) : standard;
    zone.source = isFromReceiver ? tZoneOffset::Told : tZoneOffset::Entered;
  } else if (isFromReceiver) {
    zone.seconds += ToNearest(kQuarterHour, change);
  } else {
    MoveUtc(change);
  }
  KeepZone();
}

void tGpsClock::SetUtc(std::int32_t now) {
  if (zone.utcMoved == 0) return utc.Set(now);
  // What was set before is out of date, also for the next start.
  MoveUtc(now - Utc());
  KeepZone();
}

void tGpsClock::SetZone(std::int32_t ahead) {
  zone.seconds = ahead;
  zone.source = tZoneOffset::Told;
  KeepZone();
}

void tGpsClock::KeepZone() const {
  kZoneOffset.Save(zone);
  kZoneOffset.Commit();
}

void tGpsClock::OnReceiverTime(const tDateTime& time, bool isEstimate) {
  const auto said = ReceiverTime(time);
  if (!said) return;
  const std::int32_t now = *said;
  const std::int32_t before = Utc();
  if (!isFromReceiver) utc.Set(now);
  isFromReceiver = true;
  const bool isEntered = zone.source == tZoneOffset::Entered;
  if (isEntered) {
    // The user's clock was right, the unit's was not; nor may the date have been.
    const std::int32_t wrong = before - Utc();
    zone.seconds = ToNearest(kQuarterHour, zone.seconds + wrong - ToNearest(kSecondsPerDay, wrong));
    zone.source = tZoneOffset::Told;
  }
  if (std::exchange(zone.utcMoved, 0) != 0 || isEntered) KeepZone();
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
