#include "radar_log/seascape.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace {

constexpr double kRadiansPerDegree = std::numbers::pi / 180;
constexpr int kBeamsPerDegree = 4, kBeams = 360 * kBeamsPerDegree;
constexpr double kHalfBeamDegrees = 1.6;

tSpot Way(double degrees) {
  return {std::sin(degrees * kRadiansPerDegree), std::cos(degrees * kRadiansPerDegree)};
}

/** 0 to 1, the same for the same numbers. */
double Chance(int a, int b, int c = 0) {
  std::uint32_t hash = a * 73856093U ^ b * 19349663U ^ c * 83492791U;
  for (int round = 0; round < 2; ++round) hash = (hash ^ hash >> 15) * 0x2C1B3C6DU;
  return (hash >> 8) / double{1 << 24};
}

/** 0 to 1, changing smoothly within so many metres. */
double Hills(tSpot at, double metres) {
  const double x = at.east / metres, y = at.north / metres;
  const auto column = static_cast<int>(std::floor(x)), row = static_cast<int>(std::floor(y));
  const auto along = [&](int r) {
    return std::lerp(Chance(column, r), Chance(column + 1, r), x - column);
  };
  return std::lerp(along(row), along(row + 1), y - row);
}

}  // namespace

tSpot tVessel::At(double seconds) const {
  const double metres = knots * 1852 * seconds / 3600;
  return {start.east + Way(course).east * metres, start.north + Way(course).north * metres};
}

tSeaView::tSeaView(const tSeascape& sea, double seconds, double blurMetres)
    : sea(sea), seconds(seconds), boat(sea.own.At(seconds)), beams(kBeams) {
  for (int i = 0; i < kBeams; ++i) {
    beams[i].way = Way(sea.own.course + (i + 0.5) / kBeamsPerDegree);
    FindLand(beams[i]);
  }
  for (const tVessel& vessel : sea.others) AddBlips(vessel, blurMetres);
}

void tSeaView::FindLand(tBeam& beam) const {
  for (const auto& shore : sea.islands) {
    for (std::size_t i = 0; i < shore.size(); ++i) {
      const tSpot a = shore[i], b = shore[(i + 1) % shore.size()];
      const auto aside = [&](tSpot p) {
        return (p.east - boat.east) * beam.way.north - (p.north - boat.north) * beam.way.east;
      };
      const auto ahead = [&](tSpot p) {
        return (p.east - boat.east) * beam.way.east + (p.north - boat.north) * beam.way.north;
      };
      if ((aside(a) > 0) == (aside(b) > 0)) continue;
      const double metres = std::lerp(ahead(a), ahead(b), aside(a) / (aside(a) - aside(b)));
      if (metres < 0) continue;
      beam.behindLand = std::min(beam.behindLand, std::max(metres, beam.shore));
      beam.shore = std::min(beam.shore, metres);
    }
  }
}

void tSeaView::AddBlips(const tVessel& vessel, double blurMetres) {
  const tSpot at = vessel.At(seconds);
  const double east = at.east - boat.east, north = at.north - boat.north;
  const double metres = std::hypot(east, north);
  const double degrees = std::atan2(east, north) / kRadiansPerDegree - sea.own.course;
  const double half = kHalfBeamDegrees + std::atan2(vessel.metres / 2, metres) / kRadiansPerDegree;
  for (int i = 0; i < kBeams; ++i) {
    const double off = std::remainder((i + 0.5) / kBeamsPerDegree - degrees, 360) / half;
    if (std::abs(off) >= 1 || metres > beams[i].shore) continue;
    beams[i].blips.push_back({metres, vessel.metres / 2 + blurMetres, 1 - off * off});
  }
}

/** The shore is sharp; behind it the slopes that face the boat echo, fewer and fewer. */
double tSeaView::Land(const tBeam& beam, double metres) const {
  if (metres < beam.shore || metres > beam.behindLand) return 0;
  const double inland = metres - beam.shore;
  const tSpot at{boat.east + beam.way.east * metres, boat.north + beam.way.north * metres};
  const double relief = 0.65 * Hills(at, 130) + 0.35 * Hills(at, 35);
  return 3 * std::exp(-inland / 70) + 5.5 * relief * std::exp(-inland / 520);
}

double tSeaView::Targets(double degrees, double metres) const {
  const tBeam& beam = beams[static_cast<int>(degrees * kBeamsPerDegree) % kBeams];
  double strength = Land(beam, metres);
  for (const tBlip& blip : beam.blips) {
    const double off = (metres - blip.metres) / blip.length;
    strength = std::max(strength, 5 * (blip.strength - off * off));
  }
  return strength;
}

double tSeaView::SeaClutter(double degrees, double metres) const {
  const double luck = Chance(static_cast<int>(degrees / 3), static_cast<int>(metres / 10),
                             static_cast<int>(seconds * 10));
  return 4 * sea.waves * std::exp(-metres / 200) * std::pow(luck, 6);
}
