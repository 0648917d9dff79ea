#include <cmath>
#include <complex>

#include "core/geo/projection.h"

namespace {

using tComplex = std::complex<double>;

// The constants that the country's survey published for its grid. None of the three has a term
// without the variable.
constexpr double kIsometric[] = {0.6399175073, -0.1358797613, 0.063294409, -0.02526853, 0.0117879,
                                 -0.0055161,   0.0026906,     -0.001333,   0.00067,     -0.00034};
constexpr double kLatitude[] = {1.5627014243, 0.5185406398, -0.03333098, -0.1052906, -0.0368594,
                                0.007317,     0.01220,      0.00394,     -0.0013};
constexpr tComplex kShape[] = {{0.7557853228, 0.0},         {0.249204646, 0.003371507},
                               {-0.001541739, 0.041058560}, {-0.10162907, 0.01727609},
                               {-0.26623489, -0.36249218},  {-0.6870983, -1.1651967}};

/** The series count latitudes in 100000 seconds of arc. */
constexpr double kUnitsPerRadian = 180 * 3600 / kPi / 1e5;

template <typename tTerms, typename tValue>
tValue Polynomial(const tTerms& terms, tValue value) {
  tValue sum = 0;
  for (size_t i = std::size(terms); i-- > 0;) sum = (sum + terms[i]) * value;
  return sum;
}

tComplex ShapeSlope(tComplex value) {
  tComplex sum = 0;
  for (size_t i = std::size(kShape); i-- > 0;) {
    sum = sum * value + static_cast<double>(i + 1) * kShape[i];
  }
  return sum;
}

tComplex Shape(tComplex value) { return Polynomial(kShape, value); }

}  // namespace

tPlaneMetres NewZealandForward(const tEllipsoid& ellipsoid, const tLatLon& origin,
                               const tLatLon& position) {
  constexpr double kNorthernLimit = -10 * kRadiansPerDegree;
  if (position.lat > kNorthernLimit) return {HUGE_VAL, HUGE_VAL};
  const double north = (position.lat - origin.lat) * kUnitsPerRadian;
  tLatLon off(0, position.lon - origin.lon);
  off.NormaliseLongitude();
  const tComplex shaped = Shape({Polynomial(kIsometric, north), off.lon});
  return {ellipsoid.semiMajor * shaped.imag(), ellipsoid.semiMajor * shaped.real()};
}

tLatLon NewZealandInverse(const tEllipsoid& ellipsoid, const tLatLon& origin,
                          const tPlaneMetres& metres) {
  const tComplex shaped = tComplex(metres.north, metres.east) / ellipsoid.semiMajor;
  tComplex plain = shaped;
  for (int i = 0; i < 20; ++i) {
    const tComplex step = (Shape(plain) - shaped) / ShapeSlope(plain);
    plain -= step;
    if (std::abs(step.real()) + std::abs(step.imag()) <= 1e-10) break;
  }
  const double north = Polynomial(kLatitude, plain.real());
  tLatLon position(origin.lat + north / kUnitsPerRadian, origin.lon + plain.imag());
  position.NormaliseLongitude();
  return position;
}
