#pragma once

/**
 * The functions of the C library through a small memo, for callers that ask again and again for the
 * same few arguments: the present position, the centre of a view. A hit costs a third of the
 * function. Each thread has its own memo, so there is no lock to take.
 */
double CachedSin(double angle);
double CachedCos(double angle);
double CachedTan(double angle);
double CachedAsin(double value);
double CachedAcos(double value);
double CachedAtan(double value);
double CachedExp(double value);
double CachedSqrt(double value);
