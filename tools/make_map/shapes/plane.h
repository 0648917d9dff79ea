#pragma once

#include "make_map/writer/geometry.h"

/** Measuring and thinning out what lies on the map. */
namespace mapmaker {

/** Degrees onto the map, in units of so many map metres. The poles come to lie at 89 degrees. */
tPoint Projected(double latitude, double longitude, int metresPerUnit = 1);
double LatitudeAt(double mapMetresNorth);
/** Map metres for one on the ground. */
double StretchAt(tPoint point);

double Distance(tPoint a, tPoint b);
tPoint Between(tPoint a, tPoint b, double share);

/** The point of a path that is nearest to another. */
struct tNearest {
  double distance = std::numeric_limits<double>::infinity();
  size_t step = 0;   // from that point of the path to the next
  double share = 0;  // of the step
  bool onTheLeft = false;
};
tNearest Nearest(const tPath& path, tPoint to);

/** Of a closed ring; negative when it runs clockwise. */
double SignedArea(const tPath& ring);
bool Encloses(const tPath& ring, tPoint point);
/** By parity. */
bool Fills(const tPaths& rings, tPoint point);
/** How far east a line from west to east enters and leaves the rings, in turn. */
std::vector<double> CrossingsAt(const tPaths& rings, int32_t y);
/** A place beside the ring's western edge. Its corners may lie on the edge of another. */
tPoint JustInside(const tPath& ring);
/** Adds the holes to the rings. Returns those that lie outside, where they would be filled. */
tPaths CutOut(tPaths& rings, tPaths holes);
tBox BoxOf(const tPath& path);
tPoint MiddleOf(const tPath& path);

/** With fewer points, none twice in a row, and nowhere farther from what it was than
 *  `tolerance`, in metres on the ground. */
tPath Simplified(const tPath& path, double tolerance, int metresPerUnit = 1);
/** The same for all; those that are no larger than `speck` in any direction are left out. */
tPaths Simplified(const tPaths& paths, double tolerance, double speck, int metresPerUnit = 1);

/** Paths that end where another begins, made one. With `mayTurn` also those that meet head on. */
tPaths Joined(tPaths paths, bool mayTurn);

}  // namespace mapmaker
