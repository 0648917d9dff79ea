#pragma once

#include "map/chart_engine/view/chart_view.h"

namespace chart {

/** The part of the earth that a surface shows. Pixels count from the lower left, y upwards. */
struct tViewport {
  tPoint size;
  /** A place in metres, and the pixel that it lies on. */
  tPoint centre;
  double centreX = 0;
  double centreY = 0;
  double metresPerPixelX = 1;
  double metresPerPixelY = 1;
  /** Degrees that the picture is turned about the centre, against the clock. */
  double rotation = 0;

  /** So large a surface with the place in its middle, at exactly the view's range. */
  static tViewport At(const tChartView& view, tPoint centre, tPoint size, double rotation = 0);
  /** The same picture on another surface, whose lower left pixel is `corner` of this one. */
  tViewport Part(tPoint corner, tPoint partSize) const;
};

/** Takes the places of one map to the pixels of a viewport. The view says which map and how much of
 *  its detail; the scale is the viewport's alone, so that a chart lies exactly under whatever else
 *  is drawn there, at any range. */
class tLens {
 public:
  tLens(const tChartView& view, const tViewport& viewport);

  const tChartView& View() const { return view; }
  const tViewport& Viewport() const { return viewport; }

  /** For up to 2^17 units from the map's corner. */
  tPoint FromUnits(tPoint units) const {
    return {Whole(xOfU * units.x + xOfV * units.y + xOfCorner),
            Whole(yOfU * units.x + yOfV * units.y + yOfCorner)};
  }
  tPoint FromMetres(tPoint metres) const;
  tPoint ToMetres(tPoint pixel) const;
  /** A step in pixels, turned as the picture is. */
  tPoint Turn(tPoint step) const;

  /** All that the surface shows, and `margin` pixels more on every side. */
  tBox VisibleMetres(int margin) const;
  tBox VisibleUnits(int margin) const;

 private:
  static constexpr int kFraction = 24;
  /** Far enough for any line to point the right way, and near enough to add and subtract. */
  static constexpr int64_t kFarthest = 1 << 29;

  struct tVector {
    double x, y;
  };
  static int32_t Whole(int64_t fixed) {
    const int64_t pixel = fixed >> kFraction;
    return static_cast<int32_t>(pixel < -kFarthest  ? -kFarthest
                                : pixel > kFarthest ? kFarthest
                                                    : pixel);
  }
  static int64_t Fixed(double pixels);
  /** Between metres and pixels, both counted from the centre. */
  tVector Forward(tVector metres) const;
  tVector Back(tVector pixels) const;
  std::pair<tVector, tVector> Reach(int margin) const;

  tChartView view;
  tViewport viewport;
  double cosine, sine;
  tVector corner;  // of the map, in metres from the centre
  tVector unit;    // in metres
  int64_t xOfU, xOfV, xOfCorner, yOfU, yOfV, yOfCorner;
};

}  // namespace chart
