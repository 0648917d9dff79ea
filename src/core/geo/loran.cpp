#include "core/geo/loran.h"

#include <cmath>

#include "core/geo/datum.h"
#include "core/geo/great_circle.h"
#include "core/geo/projection.h"

namespace {

constexpr double kMicrosecondsPerMetre = 0.0033367683986232906;
constexpr double kNauticalMilesPerMicrosecond = 0.16182028206697394;

/** What a signal loses over sea water against one through the air. */
double WithSecondaryPhase(double microseconds) {
  if (microseconds > 537) {
    return 129.04398 / microseconds + 1.00064576438 * microseconds - 0.40758;
  }
  if (microseconds > 11) return 1.00032774624 * microseconds + 2.7412979 / microseconds - 0.011402;
  return microseconds;
}

const tLoranSecondary* FindSecondary(const tLoranChain& chain, char letter) {
  for (const tLoranSecondary& secondary : chain.Secondaries()) {
    if (secondary.letter == letter) return &secondary;
  }
  return nullptr;
}

}  // namespace

std::optional<tLoranStations> LoranLookupChain(int16_t gri, char letter1, char letter2,
                                               int32_t datum) {
  const std::span<const tLoranChain> chains = LoranChains();
  const auto chain = std::find_if(chains.begin(), chains.end(),
                                  [gri](const tLoranChain& row) { return row.gri == gri; });
  if (chain == chains.end()) return std::nullopt;
  const tLoranSecondary* first = FindSecondary(*chain, letter1);
  const tLoranSecondary* second = FindSecondary(*chain, letter2);
  if (!first || !second) return std::nullopt;

  tLoranStations stations{&EllipsoidOfDatum(datum), chain->master.Position(),
                          first->site.Position(),   second->site.Position(),
                          first->codingDelay,       second->codingDelay};
  for (tLatLon* site : {&stations.master, &stations.secondary1, &stations.secondary2}) {
    Wgs84ToDatum(datum, *site);
  }
  return stations;
}

/** Sodano's solution of the geodesic, which needs no iteration, to the flattening squared. */
tLoranTravel LoranTravelTime(const tEllipsoid& ellipsoid, const tLatLon& from, const tLatLon& to) {
  const double f = ellipsoid.Flattening(), f2 = f * f;
  const double beta1 = std::atan((1 - f) * std::tan(from.lat));
  const double beta2 = std::atan((1 - f) * std::tan(to.lat));
  const double sin1 = std::sin(beta1), cos1 = std::cos(beta1);
  const double sin2 = std::sin(beta2), cos2 = std::cos(beta2);

  tLatLon off(0, to.lon - from.lon);
  off.NormaliseLongitude();
  const double turn = std::abs(off.lon);
  const double sinPhi =
      std::hypot(cos2 * std::sin(turn), cos1 * sin2 - sin1 * cos2 * std::cos(turn));
  if (sinPhi == 0) return {0, 0};
  const double cosPhi = sin1 * sin2 + cos1 * cos2 * std::cos(turn);
  const double phi = std::atan2(sinPhi, cosPhi);
  const double phi2 = phi * phi, cscPhi = 1 / sinPhi, cotPhi = cosPhi / sinPhi;

  const double a = sin1 * sin2;
  const double c = cos1 * cos2 * std::sin(turn) / sinPhi;
  const double m = 1 - c * c;
  const double arc = (1 + f + f2) * phi + a * ((f + f2) * sinPhi - f2 / 2 * phi2 * cscPhi) +
                     m * (f2 / 2 * phi2 * cotPhi - (f + f2) / 2 * (phi + sinPhi * cosPhi)) -
                     f2 / 2 * a * a * sinPhi * cosPhi +
                     m * m *
                         (f2 / 16 * (phi + sinPhi * cosPhi) - f2 / 2 * phi2 * cotPhi -
                          f2 / 8 * sinPhi * cosPhi * cosPhi * cosPhi) +
                     f2 / 2 * a * m * (phi2 * cscPhi + sinPhi * cosPhi * cosPhi);
  const double lambda = turn + c * ((f + f2) * phi - a * f2 / 2 * (sinPhi + 2 * phi2 * cscPhi) +
                                    m * f2 / 4 * (sinPhi * cosPhi - 5 * phi + 4 * phi2 * cotPhi));

  const double eastward =
      std::atan2(cos2 * std::sin(lambda), cos1 * sin2 - sin1 * cos2 * std::cos(lambda));
  const double metres = arc * ellipsoid.semiMajor * (1 - f);
  return {WithSecondaryPhase(metres * kMicrosecondsPerMetre),
          off.lon < 0 ? kTwoPi - eastward : eastward};
}

tTimeDifferences LoranComputeTds(const tLoranStations& stations, const tLatLon& position) {
  const auto time = [&](const tLatLon& from, const tLatLon& to) {
    return LoranTravelTime(*stations.ellipsoid, from, to).microseconds;
  };
  const double fromMaster = time(stations.master, position);
  const auto difference = [&](const tLatLon& secondary, double codingDelay) {
    return time(secondary, position) + codingDelay + time(stations.master, secondary) - fromMaster;
  };
  return {difference(stations.secondary1, stations.codingDelay1),
          difference(stations.secondary2, stations.codingDelay2)};
}

namespace {

/** One set of time differences to be solved: walks towards the place, wherever it starts. */
class tLoranSolver {
 public:
  tLoranSolver(const tLoranStations& sites, const tTimeDifferences& tds)
      : stations(sites),
        base1(Travel(sites.master, sites.secondary1)),
        base2(Travel(sites.master, sites.secondary2)),
        lead1(tds.td1 - base1.microseconds - sites.codingDelay1),
        lead2(tds.td2 - base2.microseconds - sites.codingDelay2) {}

  /** Out between the two base lines, where most users are: so many times the shorter one away. */
  tLatLon BetweenBaseLines(double share) const {
    double azimuth = base2.azimuth + (base1.azimuth - base2.azimuth) / 2;
    if (std::abs(base1.azimuth - base2.azimuth) > kPi) azimuth += kPi;
    tLatLon position = stations.master;
    position.Offset(
        share * std::min(base1.microseconds, base2.microseconds) * kNauticalMilesPerMicrosecond,
        azimuth);
    return position;
  }

  std::optional<tLatLon> SolveFrom(tLatLon position) const {
    constexpr int kMaxSteps = 25;
    constexpr double kSettled = 2;           // metres
    constexpr double kReach = 2500 / 1.852;  // nautical miles from the master
    for (int step = 1; step < kMaxSteps; ++step) {
      const tPlaneMetres way = Step(position);
      // Stations in one direction leave nothing to divide by.
      if (!std::isfinite(way.east) || !std::isfinite(way.north)) return std::nullopt;
      Move(position, way);
      if (std::abs(way.east) > kSettled || std::abs(way.north) > kSettled) continue;
      const tLatLon& master = stations.master;
      const double miles =
          GreatCircleDistanceNm(master.lat, master.lon, position.lat, position.lon);
      if (std::abs(position.lat) > kHalfPi || miles > kReach) return std::nullopt;
      return position;
    }
    return std::nullopt;
  }

 private:
  tLoranTravel Travel(const tLatLon& from, const tLatLon& to) const {
    return LoranTravelTime(*stations.ellipsoid, from, to);
  }

  tPlaneMetres Step(const tLatLon& position) const {
    const tLoranTravel master = Travel(position, stations.master);
    const tLoranTravel first = Travel(position, stations.secondary1);
    const tLoranTravel second = Travel(position, stations.secondary2);
    const double error1 =
        (first.microseconds - master.microseconds - lead1) / kMicrosecondsPerMetre;
    const double error2 =
        (second.microseconds - master.microseconds - lead2) / kMicrosecondsPerMetre;
    const double north1 = std::cos(first.azimuth) - std::cos(master.azimuth);
    const double east1 = std::sin(first.azimuth) - std::sin(master.azimuth);
    const double north2 = std::cos(second.azimuth) - std::cos(master.azimuth);
    const double east2 = std::sin(second.azimuth) - std::sin(master.azimuth);
    const double determinant = north1 * east2 - north2 * east1;
    return {(error2 * north1 - error1 * north2) / determinant,
            (error1 * east2 - error2 * east1) / determinant};
  }

  void Move(tLatLon& position, const tPlaneMetres& way) const {
    const double e2 = stations.ellipsoid->SquaredEccentricity();
    const double sinLat = std::sin(position.lat), cosLat = std::cos(position.lat);
    const double w2 = 1 - e2 * sinLat * sinLat, a = stations.ellipsoid->semiMajor;
    position.lat += way.north * w2 * std::sqrt(w2) / (a * (1 - e2));
    position.lon += way.east * std::sqrt(w2) / (cosLat * a);
    position.Normalise();
  }

  const tLoranStations& stations;
  tLoranTravel base1, base2;
  /** How much later each secondary has to arrive than the master if all had sent at once. */
  double lead1, lead2;
};

}  // namespace

std::optional<tLatLon> LoranSolvePosition(const tLoranStations& stations,
                                          const tTimeDifferences& tds,
                                          const std::optional<tLatLon>& before) {
  const tLoranSolver solver(stations, tds);
  const auto away = [&](const tLatLon& place) {
    return GreatCircleDistanceNm(before->lat, before->lon, place.lat, place.lon);
  };
  auto nearest = before ? solver.SolveFrom(*before) : std::nullopt;
  // From the usual start some places near the master are never reached.
  for (double share : {1.0, 0.3, -0.3}) {
    const auto found = solver.SolveFrom(solver.BetweenBaseLines(share));
    if (found && !before) return found;
    if (found && (!nearest || away(*found) < away(*nearest))) nearest = found;
  }
  return nearest;
}
