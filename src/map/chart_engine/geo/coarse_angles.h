#pragma once

/** Trigonometry in steps of 0.0001 radians, in which the charts' tides are predicted. */
namespace chart {

double CoarseSin(double radians);
double CoarseCos(double radians);
/** What lies outside -1 to 1 counts as the nearer of them, and NaN as 0. */
double CoarseAsin(double sine);

/** The angle, -pi to pi, whose sine is `opposite / radius` and whose cosine has the sign of
 *  `adjacent`; 0 for a radius of 0. */
double AngleOf(double opposite, double adjacent, double radius);
/** The angle of a vector from the x axis, 0 to 2 pi. */
double PositiveAngle(double x, double y);

}  // namespace chart
