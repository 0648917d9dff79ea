#pragma once

#include "graphics/canvas.h"
#include "sonar/chart/chart_view.h"
#include "sonar/page_settings.h"
#include "sonar/pages/depth_scale.h"
#include "sonar/pages/last_ping.h"

/** The part of the range that a zoom level shows, and where it lies on the screen. */
struct tZoomWindow {
  tDepthScale scale;
  int level = 0;
  int offset = 0;  // as in tSonarChartViewState
  int y = 0;       // of its first row
  int rows = 1;

  double Span() const { return scale.span / (1 << level); }
  double Top() const { return scale.top + Span() * offset / kScaleRows; }
  int YOf(double depth) const;
  double DepthAt(int row) const { return Top() + Span() * row / rows; }
};

/** One chart with what stands around it: depth scale, amplitude scope, bars and labels. */
class tChartPanel {
 public:
  struct tOrder {
    tRect place;
    tZoomWindow window;
    tFrequency frequency;
    bool isMain = false;  // has large numbers
    bool scope = false;
    bool zoomBar = false;
    bool zoneBar = false;
    bool zoomLabel = true;
    tString frequencyLabel = {};
  };

  void Draw(tCanvas& canvas, const tOrder& order, const tSonarRange& range,
            const tSonarChartViewState& view);

  /** Where the echoes were drawn. */
  const tRect& Chart() const { return chart; }

 private:
  void DrawScope(tCanvas& canvas, const tRect& place, const tSonarChartView::tOrder& rows,
                 const tSonarRange& range);

  tSonarChartView echoes;
  tLastPing last;
  tRect chart;
};
