#pragma once

#include <cstdint>

#include "core/geo/screen_point.h"
#include "core/geo/view_transform.h"
#include "core/ref.h"
#include "kernel/message.h"

/** A picture of the map with the user's data that a page wants on its surface. */
struct tPlotRequest {
  int window = 0;  // number of the map window
  tSharedHandle surface;
  tSharedHandle secondSurface;
  tViewTransform view;
  int background = 0;  // logical colour
  bool isFromScratch = false;
  bool isPerspective = false;
  tScreenPoint area;
  /** The trail being recorded goes on in the finished picture. */
  bool showsTrail = false;
};

/** Who draws the pictures: the `Plotter`, which enters itself before the tasks start. */
class tPlotPainter {
 public:
  virtual ~tPlotPainter() = default;
  /** Begins a job, or changes the one that draws on the same surface. News of it goes to the reply
   *  address as plot_mail.h. */
  virtual void Draw(int /*job*/, const tPlotRequest&, const tMailAddress& /*replyTo*/) {}
  virtual void Cancel(int /*job*/, const tSharedHandle& /*surface*/) {}
};

/** Who records the trail. While a picture is being drawn, new points wait, so that none is missing
 *  from it. */
class tTrailPen {
 public:
  virtual ~tTrailPen() = default;
  virtual void HoldPoints() {}
  /** Draws what has waited into the finished picture; null when there is none to draw into. */
  virtual void DrawPoints(const tPlotRequest* /*picture*/) {}
};
