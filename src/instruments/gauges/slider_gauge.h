#pragma once

#include <optional>

#include "instruments/gauges/dial_info.h"
#include "ui/toolkit/fitted_text.h"

class tCanvas;

/** Shows one value as a bar that fills, as a row of lamps or as a knob on a track. All calls may
 *  come for each picture: texts are fitted again only when they or the size have changed. */
class tSliderGauge {
 public:
  /** The caption stands under the bar; the unit behind the figure, when the settings show it. */
  void SetUp(const tDialInfo& settings, tSize size, const tString& caption);
  /** The figure is how the value is written. Without a value the track is empty. */
  void SetValue(std::optional<double> to, const tString& written) {
    value = to;
    number = written;
  }
  /** The bar of a value that is not valid blinks. Keeps within the canvas's clip rectangle. */
  void Paint(tCanvas& canvas, tScreenPoint corner, bool isValid);

  /** How full the bar is, 0 to 100. */
  int Percent() const;
  /** The logical colour of the bar: that of the zone in which the value lies. */
  int BarColour() const;

 private:
  class tTrack;

  void DrawLamps(tCanvas& canvas, const tTrack& track) const;
  /** Gives the knob's place. */
  tRect DrawKnob(tCanvas& canvas, const tTrack& track) const;
  void DrawFigure(tCanvas& canvas, const tRect& bar, const tRect& on);

  tDialInfo info;
  tSize size;
  tString caption;
  tFittedText fittedCaption;
  tFittedText figure;  // the longest so far
  bool hasRoomForUnit = true;
  std::optional<double> value;
  tString number;
};
