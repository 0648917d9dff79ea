#pragma once

#include "core/geo/lat_lon.h"

/**
 * Initial bearing from point 1 to point 2 in 0 to 2 pi, 0 when they are one. It takes sines and
 * cosines because callers hold one of the points and ask for many others.
 */
double GreatCircleBearing(double sinLat1, double cosLat1, double sinLat2, double cosLat2,
                          double sinDeltaLon, double cosDeltaLon);

double GreatCircleDistanceNm(double lat1, double lon1, double lat2, double lon2);

/** Distance along a straight line of the map: good for short ways only. */
double RhumbDistanceNm(const tLatLon& from, const tLatLon& to);
