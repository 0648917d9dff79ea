#pragma once

#include <vector>

#include "graphics/canvas.h"
#include "sonar/pages/depth_scale.h"
#include "sonar/pages/last_ping.h"

/** The last ping as a ring: the range runs once round it, clockwise from the top. */
class tFlasherDial {
 public:
  struct tOrder {
    tRect panel;
    tFrequency frequency;
    tDisplayKind kind;
    bool magnifiesBottom;
    tDepthScale scale;
    tReading depth;  // on the scale
    bool showsNumber;
    tString frequencyLabel;
  };

  void Draw(tCanvas& canvas, const tOrder& order, const tSonarRange& range);

 private:
  void LayOut(const tRect& panel);
  /** At a part of the way round. */
  tScreenPoint At(double turn, int radius) const;
  void DrawEchoes(tCanvas& canvas, const tOrder& order);
  void DrawMarker(tCanvas& canvas, double turn) const;
  void DrawTick(tCanvas& canvas, double turn, const tString& label = {}, int font = 0) const;
  void DrawScale(tCanvas& canvas, const tOrder& order) const;

  tLastPing last;
  tScreenPoint centre;
  int outer = 0;
  int inner = 0;
  int depthFont = 0;
  std::vector<std::uint8_t> quarter;  // for tCanvas::DrawRing
};
