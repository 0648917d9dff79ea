#include "map/chart_engine/tides/standard_port.h"

#include "core/kernel_lock.h"

namespace chart {
namespace {

using enum tWaterLevel::tKind;

/** Angles go in whole degrees, so the height goes in steps and its rate needs some minutes. */
constexpr tMoment kRateInterval = 7 * kMinute;
constexpr tMoment kLongestSearch = 3 * kDay;
constexpr tMoment kScanReach = 20 * kMinute;
constexpr tMoment kOneTide = 6 * kHour;

double WholeDegrees(double degrees) { return NormalBearing(std::trunc(degrees + 0.5)); }

double DegreesInADay(const tTidalAngle& today, const tTidalAngle& tomorrow, int constituent) {
  const double least = constituent == kM2 || constituent == kS2 ? 600 : 300;
  double degrees = today.degrees - tomorrow.degrees;
  while (degrees <= least) degrees += 360;
  return degrees;
}

bool IsBeyond(double metres, const tWaterLevel& extreme) {
  return extreme.kind == High ? metres > extreme.metres : metres < extreme.metres;
}

}  // namespace

tStandardPort::tDay tStandardPort::Prepared(tMoment start) const {
  const tDate date = DateOf(start);
  const auto inMonth = [&](const tPortConstants::tWave& wave) {
    const double amplitude = wave.amplitude.In(date.month);
    return tWave{amplitude == 0 ? 0 : wave.lagDegrees.In(date.month), amplitude};
  };
  tDay day{start,
           constants.MeanLevel(start) + constants.seasonal.In(date.month),
           TidalAnglesOn(date),
           TidalAnglesOn(DateOf(start + kDay)),
           {},
           inMonth(constants.quarterDiurnal),
           inMonth(constants.sixthDiurnal)};
  std::ranges::transform(constants.main, day.main.begin(), inMonth);
  return day;
}

double tStandardPort::HeightAt(tMoment time) {
  KernelSafePoint();
  const tMoment start = StartOfDay(time);
  std::optional<tDay>& day = days[Modulo(start / kDay, 2)];
  if (!day || day->start != start) day = Prepared(start);

  const double ofDay = double(time - start) / kDay;
  double height = day->level, cosines = 0, sines = 0;
  for (int i = 0; i < kMainConstituents; ++i) {
    const tTidalAngle &today = day->angles[i], &tomorrow = day->tomorrow[i];
    const double atMidnight = WholeDegrees(today.degrees + day->main[i].lagDegrees);
    const double angle =
        WholeDegrees(atMidnight - DegreesInADay(today, tomorrow, i) * ofDay) * kRadiansInDegree;
    const double amplitude =
        std::lerp(today.factor, tomorrow.factor, ofDay) * day->main[i].amplitude;
    height += amplitude * std::cos(angle);
    if (i != kM2 && i != kS2) continue;
    cosines += amplitude * std::cos(angle);
    sines += amplitude * std::sin(angle);
  }

  const double range = std::hypot(cosines, sines), angle = std::atan2(sines, cosines);
  const auto overtide = [&](const tWave& wave, int times) {
    return std::pow(range, times) * wave.amplitude *
           std::cos(times * angle + wave.lagDegrees * kRadiansInDegree);
  };
  return height + overtide(day->quarterDiurnal, 2) + overtide(day->sixthDiurnal, 3);
}

std::optional<tWaterLevel> tStandardPort::NextExtreme(tMoment from) {
  const auto isFalling = [&](tMoment time) {
    return HeightAt(time + kRateInterval) < HeightAt(time);
  };
  const bool falls = isFalling(from);
  tMoment before = from, after = from + kHour;
  while (isFalling(after) == falls) {
    if (after - from >= kLongestSearch) return {};
    before = after;
    after += before - from < kDay ? kHour / 2 : 3 * kHour;
  }
  while (after - before > 1) {
    const tMoment middle = before + (after - before + 1) / 2;
    (isFalling(middle) == falls ? before : after) = middle;
  }

  const tMoment first = NearestMinute(before) - kScanReach;
  tWaterLevel extreme{falls ? Low : High, first, HeightAt(first)};
  for (tMoment time = first; time <= first + 2 * kScanReach; time += kMinute) {
    const double metres = HeightAt(time);
    if (IsBeyond(metres, extreme)) extreme = {extreme.kind, time, metres};
  }
  return extreme;
}

std::optional<std::vector<tWaterLevel>> tStandardPort::Extremes(tMoment from, tMoment to) {
  std::vector<tWaterLevel> extremes;
  for (tMoment time = from - 2 * kHour;;) {
    const auto next = NextExtreme(time);
    if (!next) return {};
    if (!extremes.empty() && extremes.back().kind == next->kind &&
        next->time - extremes.back().time < kOneTide) {
      if (IsBeyond(next->metres, extremes.back())) extremes.back() = *next;
    } else if (next->time < to) {
      extremes.push_back(*next);
    } else {
      return extremes;
    }
    if (next->time > to + kDay) return extremes;
    time = next->time + kHour;
  }
}

std::optional<std::vector<tWaterLevel>> tStandardPort::Day(tMoment start) {
  auto events = Extremes(start, start + kDay);
  if (events) std::erase_if(*events, [&](const tWaterLevel& e) { return !IsOnDay(e.time, start); });
  return events;
}

}  // namespace chart
