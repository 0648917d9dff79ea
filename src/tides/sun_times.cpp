#include "tides/sun_times.h"

#include <cmath>

namespace {

constexpr double kDegreesPerHour = 15;

double InDegrees(double radians) { return radians / kRadiansPerDegree; }
double Sine(double degrees) { return std::sin(degrees * kRadiansPerDegree); }
double Cosine(double degrees) { return std::cos(degrees * kRadiansPerDegree); }

/** In degrees and astronomical units. */
struct tSun {
  double rightAscension;
  double declination;
  double distance;
};

tSun SunOn(double day) {
  const double anomaly = std::remainder(356.047 + 0.9856002585 * day, 360);
  const double eccentricity = 0.016709 - 1.151e-9 * day;
  const double eccentricAnomaly =
      anomaly + InDegrees(eccentricity) * Sine(anomaly) * (1 + eccentricity * Cosine(anomaly));
  const double along = Cosine(eccentricAnomaly) - eccentricity;
  const double across = std::sqrt(1 - eccentricity * eccentricity) * Sine(eccentricAnomaly);
  const double perihelion = 282.9404 + 4.70935e-5 * day;
  const double longitude = InDegrees(std::atan2(across, along)) + perihelion;

  const double obliquity = 23.4393 - 3.563e-7 * day;
  const double y = Sine(longitude) * Cosine(obliquity);
  return {InDegrees(std::atan2(y, Cosine(longitude))),
          InDegrees(std::asin(Sine(longitude) * Sine(obliquity))), std::hypot(along, across)};
}

}  // namespace

tSunTimes SunTimes(int day, std::int32_t zoneOffset, const tLatLon& place, int hours) {
  const double latitude = InDegrees(place.lat), longitude = InDegrees(place.lon);
  const auto altitude = [&](double hour) {
    const double universal = hour - zoneOffset / 3600.0;
    const double moment = day + 1 + universal / 24;
    const tSun sun = SunOn(moment);
    const double siderealTime =
        0.985647352 * moment + 818.9874 + universal * kDegreesPerHour + longitude;
    constexpr double kRefraction = 34.0 / 60;
    constexpr double kRadius = 0.2666;
    return Sine(latitude) * Sine(sun.declination) +
           Cosine(latitude) * Cosine(sun.declination) * Cosine(siderealTime - sun.rightAscension) +
           Sine(kRefraction + kRadius / sun.distance);
  };
  const tRiseAndSet times = FindRiseAndSet(altitude, hours);
  const bool isSame = !times.rise && !times.set, isUp = altitude(12) > 0;
  return {times, isSame && isUp, isSame && !isUp};
}
