#pragma once

#include <numbers>

/** Angles are radians in doubles throughout; these turn the other units into them. */
constexpr double kPi = std::numbers::pi;
constexpr double kTwoPi = 2 * kPi;
constexpr double kHalfPi = kPi / 2;
constexpr double kRadiansPerDegree = kPi / 180;
constexpr double kDegreesPerRadian = 180 / kPi;

/** A nautical mile is a minute of arc on a great circle. */
constexpr double kRadiansPerNauticalMile = 0.0002908882086657216;
constexpr double kNauticalMilesPerRadian = 3437.746770784939;
