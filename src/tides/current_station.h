#pragma once

#include <vector>

#include "tides/harmonic_sum.h"

/** In place of degrees, at the many stations of which no direction is known. */
constexpr int kNoCurrentDirection = 361;

/** The constants of a place whose current was measured, in knots. */
struct tCurrentStation {
  static constexpr std::size_t kConstituents = 37;

  enum tKind {
    Reversing = 0,       // one component, positive on the flood
    NorthAndEast = 1,    // two components
    AlongAndAcross = 2,  // along the flood direction, and to the right of it
  };
  struct tComponent {
    float mean = 0;
    std::vector<tConstituent> constituents = {};
  };

  tKind kind = Reversing;
  /** In a strait between two tides the sum is the square of the speed. */
  bool isHydraulic = false;
  int floodDegrees = kNoCurrentDirection;
  int ebbDegrees = kNoCurrentDirection;
  tComponent first = {};
  tComponent second = {};
};

/** How a subordinate station's current differs from that of its reference station. */
struct tCurrentOffset {
  struct tCorrection {
    int slackBeforeSeconds = 0;
    int maximumSeconds = 0;
    float speedRatio = 1;
    int degrees = kNoCurrentDirection;
  };
  /** The station is the reference itself, and nothing is corrected. */
  bool isReference = false;
  tCorrection flood = {};
  tCorrection ebb = {};
};

struct tCurrentEvent {
  enum tType {
    Vector = 0,  // neither flood nor ebb is known
    Ebb = 1,
    Flood = 2,
    Weakest = 3,  // without a slack, or of a current that knows neither
    MaxFlood = 4,
    MaxEbb = 5,
    SlackBeforeFlood = 6,
    SlackBeforeEbb = 7,
  };

  tType type = Vector;
  /** Negative for `Ebb` and for the ebb of a day's curve, else the speed. */
  float knots = 0;
  float degrees = 0;
  tTideTime time = 0;
};

/** In local time. Both lists are empty when there is no prediction. */
struct tCurrentDay {
  std::vector<tCurrentEvent> events;
  std::vector<tCurrentEvent> samples;
};
