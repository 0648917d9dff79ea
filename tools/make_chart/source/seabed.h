#pragma once

#include "make_chart/source/chart.h"

namespace chartmaker {

/** The bottom round a made-up island, from a few of its contours. Lengths are chart metres. */
class tSeabed {
 public:
  void AddShore(tPath ring) { shores.push_back(std::move(ring)); }
  /** Inside the rings it is shallower than `depth`, and so it is up to `shelf` away from the shore
   *  and from all shallower water. From shallow to deep, after the shores. */
  void AddContour(double depth, double shelf, const tPaths& rings);

  /** Depth areas and contours. */
  std::vector<tFeature> Features(const tBox& bounds) const;
  /** Scattered about that far apart; none close to the shore. */
  std::vector<tSounding> Soundings(const tBox& bounds, int spacing) const;

 private:
  struct tContour {
    double depth;
    tPaths rings;
  };

  /** The height of what dries most. */
  static constexpr double kShoreDepth = -1.1;

  std::optional<double> DepthAt(tPoint place, double clearOfShore) const;

  tPaths shores;
  std::vector<tContour> contours;
};

}  // namespace chartmaker
