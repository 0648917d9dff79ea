#pragma once

#include "core/geo/ellipsoid.h"
#include "core/geo/lat_lon.h"

/**
 * Projections of an ellipsoid onto a plane at scale 1, without false origin. All work on the datum
 * of the position they are given.
 */

struct tPlaneMetres {
  double east;
  double north;
};

/** Good within some degrees of the central meridian. */
tPlaneMetres TransverseMercatorForward(const tEllipsoid& ellipsoid, const tLatLon& origin,
                                       const tLatLon& position);
tLatLon TransverseMercatorInverse(const tEllipsoid& ellipsoid, const tLatLon& origin,
                                  const tPlaneMetres& metres);

/** Switzerland's: onto a sphere first, then onto a cylinder that touches it at the origin. */
tPlaneMetres SwissObliqueForward(const tEllipsoid& ellipsoid, const tLatLon& origin,
                                 const tLatLon& position);
tLatLon SwissObliqueInverse(const tEllipsoid& ellipsoid, const tLatLon& origin,
                            const tPlaneMetres& metres);

/** New Zealand's: shaped for these islands; infinite north of 10 degrees south. */
tPlaneMetres NewZealandForward(const tEllipsoid& ellipsoid, const tLatLon& origin,
                               const tLatLon& position);
tLatLon NewZealandInverse(const tEllipsoid& ellipsoid, const tLatLon& origin,
                          const tPlaneMetres& metres);
