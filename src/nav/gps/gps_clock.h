#pragma once

#include <cstdint>
#include <optional>

#include "core/seconds_clock.h"
#include "userdata/settings/time_zone.h"

/** How far the standard time where the user is lies ahead of UTC, and who says so. */
struct tZoneOffset {
  /** Until anybody tells it, it is the PC's, with its summer time. What was entered becomes whole
   *  quarters of an hour as soon as a receiver tells UTC. */
  enum tSource { Told, Entered, Pc };

  std::int32_t seconds = 0;
  tSource source = Told;
  /** By how much the user has moved the unit's UTC when he put date or minutes right, until a
   *  receiver tells it. */
  std::int32_t utcMoved = 0;

  /** Some place keeps that. */
  static constexpr bool IsZone(std::int32_t ahead) {
    return ahead >= -12 * 3600 && ahead <= 15 * 3600;
  }

  void Fields(auto& record) { record.Int32(seconds).UInt8(source).Int32(utcMoved); }
  /** A date that was set used to be part of the zone. */
  void Mend() {
    const std::int32_t rest = seconds % kSecondsPerDay;
    const std::int32_t days = IsZone(rest) ? 0 : rest > 0 ? 1 : -1;
    utcMoved += seconds - rest + days * kSecondsPerDay;
    seconds = rest - days * kSecondsPerDay;
  }
};
inline constexpr tSettingsRecord<tZoneOffset> kZoneOffset{
    .number = 22, .whenMissing = tSettingsRecord<tZoneOffset>::Leave};

/** When it is by a receiver's date, in seconds since 2000; nothing while it does not know the date. */
std::optional<std::int32_t> ReceiverTime(const tDateTime& said);

/** The unit's time in seconds since 2000: UTC, moved on by the tick and kept right by the receiver,
 *  and the time where the user is. That is the PC's until he has entered his own. Its owner guards
 *  it; only `Advance` and `Utc` are for any task and interrupt. */
class tGpsClock {
 public:
  tGpsClock();
  /** Zone and daylight saving, from the settings. */
  void LoadZone();

  void Advance(int ms) { utc.AddMilliseconds(ms); }
  /** What a receiver says. An estimate starts the clock and does no more. */
  void OnReceiverTime(const tDateTime& time, bool isEstimate = false);
  void SetLocal(std::int32_t local);
  void SetZone(std::int32_t ahead);
  void SetUtc(std::int32_t now);

  std::int32_t Utc() const { return utc.Seconds(); }
  std::int32_t Local() const { return LocalAt(Utc()); }
  std::int32_t LocalAt(std::int32_t utc) const;
  /** How far the time where the user is lies ahead of UTC when it is `local`. */
  std::int32_t OffsetAt(std::int32_t local) const;
  bool IsZoneKnown() const { return zone.source != tZoneOffset::Pc; }
  /** Who sets his clock to that is in another zone, or in another season. Less puts it right. */
  bool IsOtherZone(std::int32_t local) const;

 private:
  void KeepZone() const;
  void MoveUtc(std::int32_t by);
  /** As PC or receiver tell it, without what the user has moved it by. */
  std::int32_t TrueUtc() const { return Utc() - zone.utcMoved; }
  std::int32_t PcsTime() const;
  bool IsOtherDay(std::int32_t local) const;
  std::int32_t Today(std::int32_t local) const;
  std::int32_t SummerTimeAt(std::int32_t local, std::int32_t standardAhead) const;

  tSecondsClock utc;
  bool isFromReceiver = false;
  tZoneOffset zone{.source = tZoneOffset::Pc};
  tTimeZoneSettings daylight;
};
