#include "core/geo/ellipsoid.h"

namespace {

/** In the order of the names. */
constexpr tEllipsoid kEllipsoids[] = {
    {6377563.396, 299.3249646},  // Airy 1830
    {6377340.189, 299.3249646},  // Modified Airy
    {6378160.0, 298.25},         // Australian National
    {6377397.155, 299.1528128},  // Bessel 1841
    {6378206.4, 294.9786982},    // Clarke 1866
    {6378249.145, 293.465},      // Clarke 1880
    {6377276.345, 300.8017},     // Everest (India 1830)
    {6377304.063, 300.8017},     // Everest (1948)
    {6378166.0, 298.3},          // Fischer 1960 (Mercury)
    {6378155.0, 298.3},          // Modified Fischer 1960
    {6378150.0, 298.3},          // Fischer 1968
    {6378137.0, 298.257222101},  // GRS 80
    {6378200.0, 298.3},          // Helmert 1906
    {6378270.0, 297.0},          // Hough
    {6378388.0, 297.0},          // International 1924
    {6378245.0, 298.3},          // Krassovsky 1940
    {6378160.0, 298.25},         // South American 1969
    {6378165.0, 298.3},          // WGS 60
    {6378145.0, 298.25},         // WGS 66
    {6378135.0, 298.26},         // WGS 72
    {6378137.0, 298.257223563},  // WGS 84
    {6377483.865, 299.1528128},  // Bessel 1841 (Namibia)
    {6377301.243, 300.8017},     // Everest (India 1956)
    {6377295.664, 300.8017},     // Everest (Malaysia 1969)
    {6377298.556, 300.8017},     // Everest (Sabah Sarawak)
    {6378136.0, 298.257},        // SGS 85
};

}  // namespace

const tEllipsoid& EllipsoidOf(tEllipsoidName name) { return kEllipsoids[static_cast<int>(name)]; }
