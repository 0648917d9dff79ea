#include "map/chart_engine/tides/tidal_angles.h"

#include <string_view>

#include "map/chart_engine/geo/mercator.h"

namespace chart {
namespace {

/** Whose change over the 18.6 years of the moon's node a term shares. */
enum tNode { kNone, kLikeM2, kLikeL2, kLikeK2, kLikeK1, kLikeJ1, kLikeO1, kNodes };

struct tTerm {
  tMainConstituent group;
  std::string_view doodsonNumber;
  double amplitude;
  tNode node;
  double degreesAhead = 0;
};
constexpr tTerm kTerms[] = {
    {kM2, "2555555", 1, kLikeM2},
    {kM2, "2357555", 0.02534, kLikeM2, 30},
    {kM2, "2375555", 0.03057, kLikeM2, 30},
    {kM2, "2456555", 0.19146, kLikeM2, 15},
    {kM2, "2474555", 0.03636, kLikeM2, 15},
    {kM2, "2636557", 0.00738, kLikeM2, -15},
    {kM2, "2654557", 0.02827, kLikeL2, -15},
    {kS2, "2735555", 1, kNone},
    {kS2, "2725565", 0.05861, kNone},
    {kS2, "2755555", 0.27215, kLikeK2},
    {kK1, "1655556", 1, kLikeK1},
    {kK1, "1625564", 0.01939, kNone},
    {kK1, "1635554", 0.33093, kNone},
    {kK1, "1675556", 0.01424, kNone},
    {kK1, "1754556", 0.05591, kLikeJ1},
    {kO1, "1455554", 1, kLikeO1},
    {kO1, "1257554", 0.02534, kLikeO1},
    {kO1, "1275554", 0.03056, kLikeO1},
    {kO1, "1356554", 0.19146, kLikeO1},
    {kO1, "1374554", 0.03637, kLikeO1},
};

tTidalAngle Polar(double cosines, double sines) {
  const double length = std::hypot(cosines, sines);
  return {std::atan2(sines, cosines) / kRadiansInDegree, length};
}

/** Mean longitudes, in degrees. */
struct tSky {
  double moon, sun, perigee, node, perihelion;

  explicit tSky(const tDate& date) {
    const int years = date.year - 1900;
    const int days = date.dayOfYear + (years - 1) / 4;
    moon = NormalBearing(277.02 + 129.3848 * years + 13.1764 * days);
    sun = NormalBearing(280.19 - 0.2387 * years + 0.9857 * days);
    perigee = NormalBearing(334.39 + 40.6625 * years + 0.1114 * days);
    node = NormalBearing(259.16 - 19.3282 * years - 0.0530 * days);
    perihelion = NormalBearing(282.94 + 0.000047 * (365.25 * (years - 100) + date.dayOfYear));
  }

  double ArgumentOf(std::string_view doodsonNumber) const {
    const double arguments[] = {sun - moon, moon, sun, perigee, node, perihelion, 90};
    double sum = 0;
    for (size_t i = 0; i < std::size(arguments); ++i) {
      sum += (doodsonNumber[i] - (i == 0 ? '0' : '5')) * arguments[i];
    }
    return NormalBearing(sum);
  }

  std::array<tTidalAngle, kNodes> NodalTerms() const {
    const auto series = [&](std::array<double, 4> factor, std::array<double, 4> degrees) {
      tTidalAngle sum{0, 0};
      for (int i = 0; i < 4; ++i) {
        sum.factor += factor[i] * Cos(i * node);
        sum.degrees += degrees[i] * Sin(i * node);
      }
      return sum;
    };
    const auto ofL2 = [&](double (*wave)(double)) {
      return -0.2505 * wave(2 * perigee) - 0.1102 * wave(2 * perigee - node) -
             0.0156 * wave(2 * perigee - 2 * node) - 0.037 * wave(node);
    };
    return {tTidalAngle{0, 1},
            series({1.0004, -0.0373, 0.0002, 0}, {0, -2.14, 0, 0}),
            Polar(1 + ofL2(Cos), ofL2(Sin)),
            series({1.0246, 0.2863, 0.0083, -0.0015}, {0, -17.74, 0.68, -0.04}),
            series({1.006, 0.115, -0.0088, 0.0006}, {0, -8.86, 0.68, -0.07}),
            series({1.0129, 0.1676, -0.017, 0.0016}, {0, -12.94, 1.34, -0.19}),
            series({1.0089, 0.1871, -0.0147, 0.0014}, {0, 10.8, -1.34, 0.19})};
  }
};

}  // namespace

tTidalAngles TidalAnglesOn(const tDate& date) {
  const tSky sky(date);
  const auto nodal = sky.NodalTerms();
  double cosines[kMainConstituents] = {}, sines[kMainConstituents] = {};
  for (const tTerm& term : kTerms) {
    const double amplitude = term.amplitude * nodal[term.node].factor;
    const double phase =
        sky.ArgumentOf(term.doodsonNumber) + nodal[term.node].degrees + term.degreesAhead;
    cosines[term.group] += amplitude * Cos(phase);
    sines[term.group] += amplitude * Sin(phase);
  }
  tTidalAngles angles;
  for (int i = 0; i < kMainConstituents; ++i) {
    angles[i] = Polar(cosines[i], sines[i]);
    angles[i].degrees = NormalBearing(-angles[i].degrees);
  }
  return angles;
}

}  // namespace chart
