#include "tides/moon_times.h"

#include <cmath>

namespace {

// Days are those since 1980, angles radians.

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

}  // namespace

tMoonTimes MoonTimes(int day, std::int32_t zoneOffset, const tLatLon& place, int hours) {
  const auto daysAt = [&](double hour) {
    constexpr int kDaysTo2000 = 7305;
    // The earth turns a little less evenly than the moon's table goes.
    return (day + kDaysTo2000 + (hour - zoneOffset / 3600.0) / 24) * (1 + 2.2e-8) + 0.00059;
  };
  const auto altitude = [&](double hour) {
    constexpr double kRefractionAndRadius = 0.009890001;
    constexpr double kPartOfParallax = 0.7110;
    const double days = daysAt(hour);
    const tMoon moon = MoonAt(days);
    const double sinceMidnight = (hour - zoneOffset / 3600.0) / 24 * kTwoPi;
    const double siderealTime = MeanLongitudeOfSun(days) + kPi + sinceMidnight + place.lon;
    return std::sin(place.lat) * std::sin(moon.declination) +
           std::cos(place.lat) * std::cos(moon.declination) *
               std::cos(siderealTime - moon.rightAscension) -
           (kPartOfParallax * moon.parallax - kRefractionAndRadius);
  };
  tRiseAndSet times = FindRiseAndSet(altitude, hours);
  for (auto* time : {&times.rise, &times.set}) {
    constexpr double kHalfMinute = 0.5 / 60;  // by the minute that is shown it has happened
    if (*time) **time += kHalfMinute;
  }
  const double noon = daysAt(12);
  const double fromSun = MoonAt(noon).longitude - LongitudeOfSun(noon);
  return {times, (1 - std::cos(fromSun)) / 2, std::sin(fromSun) > 0};
}
