#pragma once

#include <optional>
#include <span>

#include "map/chart_engine/file/chart_file.h"
#include "map/chart_engine/view/chart_view.h"

namespace chart {

/** What to do when no map has the range among its own. */
enum class tFitPolicy {
  ZoomIn,   // from far out, go to the whole of the widest map
  ZoomOut,  // from a map that is hardly magnified, go on to the next coarser one
  Nearest,
};

struct tMapChoice {
  enum class tMatch {
    Own,      // the range is one of the map's
    Other,    // by the policy
    TooClose  // the finest map there is, at its own closest range
  };
  const tMap* map;
  double range;
  tMatch match;
};

/** Of the maps that hold all the places, the coarsest that has the range; among equals the one whose
 *  edges are farthest away. */
std::optional<tMapChoice> ChooseMap(std::span<const tMap> maps, std::span<const tPoint> places,
                                    double range, tFitPolicy policy, int zoomNow);

struct tFitWish {
  /** What to do with a range that is closer than any map's. */
  enum class tCloser { Refuse, Magnify, MagnifyWithinScreen };

  double range = 1;
  tFitPolicy policy = tFitPolicy::Nearest;
  tCloser closer = tCloser::Magnify;
  int zoomNow = tMap::kNativeZoom;
  tPoint screenSize = {1280, 1024};
};

/** The closest range that a chart is shown at. */
double ClosestRange(tFormat format);

/** A view with all the places in it: at about the range wished for, or else at the next wider one
 *  that holds them. */
std::optional<tChartView> FitView(const tChartFile& file, const tFitWish& wish,
                                  std::span<const tPoint> places);
inline std::optional<tChartView> FitView(const tChartFile& file, const tFitWish& wish,
                                         tPoint place) {
  return FitView(file, wish, std::span(&place, 1));
}

}  // namespace chart
