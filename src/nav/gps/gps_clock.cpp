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

/** Who sets his clock by less puts it right. */
bool IsNear(std::int32_t a, std::int32_t b) { return std::abs(a - b) < kSummerTime / 2; }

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

std::int32_t tGpsClock::PcsTime() const {
  return TrueUtc() + host::TheClock().ZoneOffset(TrueUtc());
}

/** That hour on the date that it has now where clocks show it: at the PC, if it is that hour there. */
std::int32_t tGpsClock::Today(std::int32_t local) const {
  const std::int32_t now = TrueUtc();
  const auto nearest = [&](std::int32_t to) {
    return local - ToNearest(kSecondsPerDay, local - to);
  };
  if (!isFromReceiver && IsNear(nearest(PcsTime()), PcsTime())) return nearest(PcsTime());
  if (tZoneOffset::IsZone(local - now)) return local;
  const std::int32_t there = nearest(LocalAt(now));
  return tZoneOffset::IsZone(there - now) ? there : nearest(now);
}

/** A receiver knows the date. Without one, who sets another means the hour of that day. Only the time of
 *  another zone may need it, too; but Puerto Rico is 6 hours ahead of Hawaii, and what lies further ahead is
 *  tomorrow's departure. */
bool tGpsClock::IsOtherDay(std::int32_t local) const {
  constexpr std::int32_t kMostAhead = 13 * 1800;  // by his watch
  const std::int32_t here = LocalAt(TrueUtc());
  if (isFromReceiver || local / kSecondsPerDay == here / kSecondsPerDay) return false;
  return local - PcsTime() > kMostAhead || Today(local) != local;
}

bool tGpsClock::IsOtherZone(std::int32_t local) const {
  return !IsOtherDay(local) && !IsNear(Today(local), LocalAt(TrueUtc()));
}

void tGpsClock::SetLocal(std::int32_t local) {
  if (IsOtherDay(local)) {
    MoveUtc(local - OffsetAt(local) - Utc());
    return KeepZone();
  }
  const std::int32_t now = TrueUtc(), today = Today(local), ahead = today - now;
  if (IsOtherZone(local)) {
    const std::int32_t standard = ahead - SummerTimeAt(today, ahead - kSummerTime);
    const bool isPcs = IsNear(today, PcsTime());
    zone.seconds = isFromReceiver ? ToNearest(kQuarterHour, standard) : standard;
    zone.source = isFromReceiver ? tZoneOffset::Told
                  : isPcs        ? tZoneOffset::Pc
                                 : tZoneOffset::Entered;
  } else if (isFromReceiver) {
    zone.seconds += ToNearest(kQuarterHour, today - Local());
  }
  if (!isFromReceiver) MoveUtc(today - LocalAt(now) - zone.utcMoved);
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
  const std::int32_t before = TrueUtc();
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
