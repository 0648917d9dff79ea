#pragma once

#include <span>

/** One term of the earth's field: nanotesla at the epoch, and how they change in a year. */
struct tMagneticCoefficient {
  int degree, order;
  double g, h;
  double gPerYear, hPerYear;
};

/** The year from which the model is good for five years. */
extern const double kMagneticEpoch;

/** Rising degree, and rising order within each; complete. */
std::span<const tMagneticCoefficient> MagneticCoefficients();
