#pragma once

#include <span>

#include "core/geo/running_average.h"
#include "sonar/frequency.h"

class tCanvas;

/** The last ping of a channel over the whole screen, as an oscilloscope shows it, with the figures
 *  by which a transmitter is tuned. */
class tEchoScope {
 public:
  void Draw(tCanvas& canvas, tFrequency frequency);

 private:
  void DrawEchoes(tCanvas& canvas, std::span<const std::uint8_t> samples);

  tRunningAverage echoes{250};
};
