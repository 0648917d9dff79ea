#pragma once

#include "core/geo/angle.h"
#include "core/lengths.h"

/** The network measures in SI units; these turn them into the unit's own. */
namespace wire {

constexpr double kKnotsPerMetreASecond = 1.9438444924465887;
constexpr double kPsiPerPascal = 0.00014503774389728312;
constexpr double kGallonsPerLitre = 0.264172052;
constexpr double kZeroKelvin = -273.15;

// The steps in which fields count.
constexpr double kAngleStep = 0.0001;                        // radians
constexpr double kSpeedStep = 0.01 * kKnotsPerMetreASecond;  // knots
constexpr double kPositionStep = 1e-7 * kRadiansPerDegree;   // radians
constexpr double kFinePositionStep = 1e-16 * kRadiansPerDegree;
constexpr double kVolumeStep = 0.1 * kGallonsPerLitre;  // gallons
constexpr double kDilutionStep = 0.01;
constexpr int kTimeStepsASecond = 10000;
/** The network's dates count from 1970. */
constexpr int kDaysUpTo2000 = 10957;
/** How a position was found: not at all, or by somebody who practises. */
constexpr int kNoFix = 0;
constexpr int kSimulated = 8;

}  // namespace wire
