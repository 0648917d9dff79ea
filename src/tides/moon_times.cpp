#include "tides/moon_times.h"

#include <cmath>

namespace {

// Days are those since 1980, angles and times of day radians.

constexpr double kCosObliquity = 0.917481188636773;
constexpr double kSinObliquity = 0.39777917051758;

double MeanLongitudeOfSun(double days) { return 0.017202791 * days + 4.88376619; }

double LongitudeOfSun(double days) {
  const double anomaly = 0.01720197 * days + 6.23471229;
  return MeanLongitudeOfSun(days) + 0.033456 * std::sin(anomaly) +
         0.00034978248 * std::sin(2 * anomaly);
}

struct tMoon {
  double longitude;
  double rightAscension;
  double declination;
  double parallax;
};

tMoon MoonAt(double days) {
  const double anomaly = 0.228027146 * days + 1.5473615;
  const double elongation = 0.212768711 * days + 2.7634272;
  const double sunAnomaly = 0.01720197 * days + 6.23471229;
  const double fromNode = 0.230895721 * days + 4.9960811;
  const double longitude =
      0.229971502 * days + 1.3640104 +
      1e-6 * (109760 * std::sin(anomaly) - 22236 * std::sin(anomaly - 2 * elongation) +
              11490 * std::sin(2 * elongation) + 3728 * std::sin(2 * anomaly) -
              3232 * std::sin(sunAnomaly) - 1996 * std::sin(2 * fromNode));
  const double latitude =
      1e-6 * (89503 * std::sin(fromNode) + 4897 * std::sin(anomaly + fromNode) +
              4847 * std::sin(anomaly - fromNode) - 3023 * std::sin(fromNode - 2 * elongation));

  const double x = std::cos(latitude) * std::cos(longitude);
  const double y = std::cos(latitude) * std::sin(longitude);
  const double z = std::sin(latitude);
  constexpr double kArcSecond = kRadiansPerDegree / 3600;
  return {longitude, std::atan2(y * kCosObliquity - z * kSinObliquity, x),
          std::asin(z * kCosObliquity + y * kSinObliquity),
          kArcSecond * (3423 + 187 * std::cos(anomaly) + 28 * std::cos(2 * elongation) +
                        34 * std::cos(anomaly - 2 * elongation))};
}

/** A day at a place. */
struct tMoonDay {
  double days;  // at its beginning in universal time
  double zone;  // west of Greenwich
  double latitude;
  double west;

  double DaysAt(double localTime) const { return days + (zone + localTime) / kTwoPi; }

  /** The next local time to `near` at which something has this hour angle. */
  double TimeOf(double hourAngle, double rightAscension, double near) const {
    const double siderealTime = hourAngle + rightAscension + west - zone - kPi;
    double time = near;
    for (int i = 0; i < 5; ++i) {
      time = near + std::remainder(siderealTime - MeanLongitudeOfSun(DaysAt(time)) - near, kTwoPi);
    }
    return time;
  }

  /** Where the moon is when it rises depends on when that is: closes in on it. */
  std::optional<double> CrossingNear(double time, int direction) const {
    constexpr double kRefractionAndRadius = 0.009890001;
    constexpr double kPartOfParallax = 0.7110;
    constexpr double kClose = 0.0001;
    for (int i = 0; i < 10; ++i) {
      const tMoon moon = MoonAt(DaysAt(time));
      const double altitude = kPartOfParallax * moon.parallax - kRefractionAndRadius;
      const double cosine = (altitude - std::sin(latitude) * std::sin(moon.declination)) /
                            (std::cos(latitude) * std::cos(moon.declination));
      if (!(std::abs(cosine) <= 1)) return std::nullopt;
      const double next = TimeOf(direction * std::acos(cosine), moon.rightAscension, time);
      if (std::abs(next - time) < kClose) return next;
      time += 1.035 * (next - time);
    }
    return std::nullopt;
  }

  /** In universal time. From one day to the next it is 50 minutes later, so some days have none. */
  std::optional<double> Crossing(int direction) const {
    for (const double time : {kPi / 2, 3 * kPi / 2}) {
      const auto crossing = CrossingNear(time, direction);
      if (crossing && *crossing >= 0 && *crossing < kTwoPi) return *crossing + zone;
    }
    return std::nullopt;
  }
};

}  // namespace

tMoonTimes MoonTimes(int day, std::int32_t zoneOffset, const tLatLon& place) {
  constexpr int kDaysTo2000 = 7305;
  // The earth turns a little less evenly than the moon's table goes.
  const double sinceEpoch = day + kDaysTo2000;
  const double days = sinceEpoch * (1 + 2.2e-8) + 0.00059;
  const tMoonDay here{days, -zoneOffset * kTwoPi / 86400, place.lat, -place.lon};

  constexpr double kHoursPerRadian = 12 / kPi;
  constexpr double kUsualError = 0.00218;
  const auto hours = [](const std::optional<double>& time) {
    return time ? std::optional((*time + kUsualError) * kHoursPerRadian) : std::nullopt;
  };
  tMoonTimes times{hours(here.Crossing(-1)), hours(here.Crossing(1))};

  const double noon = here.days + 0.5 + here.west / kTwoPi;
  const double fromSun = MoonAt(noon).longitude - LongitudeOfSun(noon);
  times.illuminated = (1 - std::cos(fromSun)) / 2;
  times.isWaxing = std::sin(fromSun) > 0;
  return times;
}
