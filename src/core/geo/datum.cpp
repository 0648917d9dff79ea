#include "core/geo/datum.h"

#include <cmath>

namespace {

struct tShift {
  double a, f;    // of the figure that the position is on
  double da, df;  // to the other one
  double dx, dy, dz;
};

constexpr double kWgs84Flattening = 0.0033528107;

/** The standard formulas of Molodensky. */
void MolodenskyShift(const tShift& shift, tLatLon& position) {
  const double e2 = (2 - shift.f) * shift.f;
  const double sinLat = std::sin(position.lat), cosLat = std::cos(position.lat);
  const double sinLon = std::sin(position.lon), cosLon = std::cos(position.lon);
  const double w2 = 1 - e2 * sinLat * sinLat;
  const double north = shift.a * (1 - e2) / (w2 * std::sqrt(w2));  // radii of curvature
  const double east = shift.a / std::sqrt(w2);

  const double figure =
      sinLat * cosLat *
      ((north / (1 - shift.f) + (1 - shift.f) * east) * shift.df + e2 * east * shift.da / shift.a);
  const double centre = shift.dz * cosLat - sinLat * (shift.dx * cosLon + shift.dy * sinLon);
  position.lat += (figure + centre) / north;

  // At a pole any longitude is as good as another.
  const double turn = (shift.dy * cosLon - shift.dx * sinLon) / (east * cosLat);
  if (std::abs(turn) < kTwoPi) position.lon += turn;
  position.Normalise();
}

}  // namespace

const tDatum& DatumAt(int32_t row) {
  const std::span<const tDatum> datums = Datums();
  const bool known = row >= 0 && static_cast<size_t>(row) < datums.size();
  return datums[known ? row : 0];
}

const tEllipsoid& EllipsoidOfDatum(int32_t row) { return EllipsoidOf(DatumAt(row).ellipsoid); }

void Wgs84ToDatum(int32_t row, tLatLon& position) {
  const tDatum& datum = DatumAt(row);
  if (&datum == &DatumAt(0)) return;
  const tEllipsoid& wgs84 = EllipsoidOfDatum(0);
  const tEllipsoid& local = EllipsoidOf(datum.ellipsoid);
  MolodenskyShift(
      {wgs84.semiMajor, kWgs84Flattening, local.semiMajor - wgs84.semiMajor,
       local.Flattening() - kWgs84Flattening, -1.0 * datum.dx, -1.0 * datum.dy, -1.0 * datum.dz},
      position);
}

void DatumToWgs84(int32_t row, tLatLon& position) {
  const tDatum& datum = DatumAt(row);
  if (&datum == &DatumAt(0)) return;
  const tEllipsoid& wgs84 = EllipsoidOfDatum(0);
  const tEllipsoid& local = EllipsoidOf(datum.ellipsoid);
  MolodenskyShift(
      {local.semiMajor, local.Flattening(), wgs84.semiMajor - local.semiMajor,
       kWgs84Flattening - local.Flattening(), 1.0 * datum.dx, 1.0 * datum.dy, 1.0 * datum.dz},
      position);
}

tLatLon Shifted(const tEllipsoid& figure, double dx, double dy, double dz, tLatLon position) {
  MolodenskyShift({figure.semiMajor, figure.Flattening(), 0, 0, dx, dy, dz}, position);
  return position;
}
