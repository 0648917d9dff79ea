#include "core/geo/magnetic_model.h"

#include <cmath>
#include <utility>

#include "core/geo/cached_maths.h"
#include "core/geo/magnetic_coefficients.h"
#include "core/trace.h"

namespace {

constexpr double kYearsPerSecond = 1 / (365 * 86400.0);
constexpr double kLifeSpan = 5;

/** No position has this longitude, so the next one is new. */
constexpr tLatLon kNowhere(0, 1000);

const char* const kOutdated[] = {
    "WARNING - TIME EXTENDS BEYOND MODEL 5-YEAR LIFE SPAN",
    "A newer model is published every five years by",
    "National Centers for Environmental Information",
    "NOAA, E/NE42",
    "325 Broadway",
    "Boulder, Colorado 80305",
    "United States of America",
    "www.ncei.noaa.gov/products/world-magnetic-model",
};

// Kilometres.
constexpr double kSemiMajor = 6378.137, kSemiMinor = 6356.7523142;
constexpr double kReferenceRadius = 6371.2;

double Folded(double angle) {
  const double folded = std::fmod(angle, kTwoPi);
  if (folded >= 0) return folded;
  return folded + kTwoPi < kTwoPi ? folded + kTwoPi : 0;
}

size_t TermIndex(int degree, int order) { return degree * (degree + 1) / 2 + order - 1; }

}  // namespace

tMagneticModel::tMagneticModel() { SetYears(0); }

void tMagneticModel::SetTime(int32_t seconds) {
  const double years = seconds * kYearsPerSecond + 2000 - kMagneticEpoch;
  if (years > kLifeSpan) {
    for (const char* line : kOutdated) DbgPrintf("%s", line);
  }
  SetYears(years);
}

void tMagneticModel::SetYears(double sinceEpoch) {
  terms.clear();
  for (const tMagneticCoefficient& row : MagneticCoefficients()) {
    terms.push_back({row.g + sinceEpoch * row.gPerYear, row.h + sinceEpoch * row.hPerYear});
  }
  lastPosition = kNowhere;
}

void tMagneticModel::Update(const tLatLon& position) {
  if (position == lastPosition) return;
  lastPosition = position;
  variation = VariationAt(position);
}

double tMagneticModel::VariationAt(const tLatLon& position) const {
  // From the ellipsoid to a sphere: distance and latitude as seen from the earth's centre.
  const double sinLat = CachedSin(position.lat), cosLat = CachedCos(position.lat);
  const double curvature =
      kSemiMajor * kSemiMajor / std::hypot(kSemiMajor * cosLat, kSemiMinor * sinLat);
  const double outward = curvature * cosLat;
  const double upward = curvature * sinLat * (kSemiMinor * kSemiMinor) / (kSemiMajor * kSemiMajor);
  const double radius = std::hypot(outward, upward);
  const double sine = upward / radius, cosine = outward / radius;

  // Each Legendre function of order m has m factors cosine. They are kept apart, so that the east
  // component, which is divided by the cosine, stays finite at the poles.
  const int degrees = MagneticCoefficients().back().degree;
  const double shrink = kReferenceRadius / radius;
  double north = 0, east = 0, down = 0;
  double sectoral = 1, cosines = 1, cosinesBut1 = 0;
  for (int m = 0; m <= degrees; ++m) {
    if (m > 0) {
      if (m > 1) sectoral *= std::sqrt((2 * m - 1) / (2.0 * m));
      cosinesBut1 = cosines;
      cosines *= cosine;
    }
    const double cosLon = std::cos(m * position.lon), sinLon = std::sin(m * position.lon);
    double value = sectoral, slope = 0, previous = 0, previousSlope = 0;
    for (int n = m; n <= degrees; ++n) {
      if (n > m) {
        const double a = 2 * n - 1, b = std::sqrt((n - 1.0) * (n - 1) - m * m);
        const double norm = std::sqrt(1.0 * n * n - m * m);
        const double next = (a * sine * value - b * previous) / norm;
        const double nextSlope = (a * (cosine * value + sine * slope) - b * previousSlope) / norm;
        previous = std::exchange(value, next);
        previousSlope = std::exchange(slope, nextSlope);
      }
      if (n == 0) continue;
      const tTerm& term = terms[TermIndex(n, m)];
      const double strength = std::pow(shrink, n + 2);
      const double along = strength * (term.g * cosLon + term.h * sinLon);
      north -= along * (cosines * slope - m * cosinesBut1 * sine * value);
      east += strength * m * (term.g * sinLon - term.h * cosLon) * cosinesBut1 * value;
      down -= along * (n + 1) * cosines * value;
    }
  }

  // Back to the ellipsoid's horizon, which leans a little against the sphere's.
  const double lean = sinLat * cosine - cosLat * sine;
  const double level = cosLat * cosine + sinLat * sine;
  return std::atan2(east, north * level + down * lean);
}

double tMagneticModel::SubtractAngleOffset(double angle) const { return Folded(angle - variation); }
double tMagneticModel::AddAngleOffset(double angle) const { return Folded(angle + variation); }
