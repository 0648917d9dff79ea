#pragma once

#include <vector>

#include "tides/harmonic_sum.h"

/** The constants of a place whose tide was measured. */
struct tTideStation {
  /** Mean water above chart datum. */
  float datumFeet = 0;
  /** Amplitudes in feet. */
  std::vector<tConstituent> constituents;
};

/** How a subordinate station's tide differs from that of its reference station. */
struct tTideOffset {
  struct tCorrection {
    int seconds = 0;
    float factor = 1;
    float addMetres = 0;
  };
  /** The station is the reference itself, and nothing is corrected. */
  bool isReference = false;
  tCorrection high = {};
  tCorrection low = {};
};

struct tTideEvent {
  enum tType { None = 0, High = 1, Low = 2, Sample = 3, Rising = 5, Falling = 6 };

  tType type = None;
  float metres = 0;
  tTideTime time = 0;
};

/** What a gauge on the map shows: the water now, and the high and low water that it lies between. */
struct tTideState {
  tTideEvent now, high, low;
};

/** In local time. Both lists are empty when there is no prediction. */
struct tTideDay {
  std::vector<tTideEvent> events;
  std::vector<tTideEvent> samples;
};
