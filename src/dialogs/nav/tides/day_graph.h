#pragma once

#include <vector>

#include "graphics/canvas.h"

/** The course of a tide or a current over a day. */
struct tDayGraph {
  static constexpr int kSamples = 332;
  static constexpr int kHeight = 75;

  struct tBar {
    /** 0 at the bottom of the graph, 1 at its top. */
    double from, to;
    int colour;
  };
  /** Evenly spread over the day. */
  std::vector<tBar> bars = {};
  /** Chart datum or slack water, measured like the bars. */
  double zero = 0;

  /** With the hours under it, and a line at the present time of day. */
  void Draw(tCanvas& canvas, tScreenPoint topLeft, int minuteOfDay) const;
  /** The empty frame with a word in it. */
  static void DrawNote(tCanvas& canvas, tScreenPoint topLeft, const tString& note);
};
