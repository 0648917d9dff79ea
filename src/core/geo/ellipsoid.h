#pragma once

#include <cstdint>

/** A figure of the earth. Lengths are metres. */
struct tEllipsoid {
  double semiMajor;
  double inverseFlattening;

  constexpr double Flattening() const { return 1 / inverseFlattening; }
  constexpr double SquaredEccentricity() const { return (2 - Flattening()) * Flattening(); }
};

enum class tEllipsoidName : uint8_t {
  kAiry1830,
  kModifiedAiry,
  kAustralianNational,
  kBessel1841,
  kClarke1866,
  kClarke1880,
  kEverestIndia1830,
  kEverest1948,
  kFischer1960Mercury,
  kModifiedFischer1960,
  kFischer1968,
  kGRS80,
  kHelmert1906,
  kHough,
  kInternational1924,
  kKrassovsky1940,
  kSouthAmerican1969,
  kWGS60,
  kWGS66,
  kWGS72,
  kWGS84,
  kBessel1841Namibia,
  kEverestIndia1956,
  kEverestMalaysia1969,
  kEverestSabahSarawak,
  kSGS85,
};

const tEllipsoid& EllipsoidOf(tEllipsoidName name);
