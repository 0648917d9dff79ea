#pragma once

#include "core/text/string.h"

/** What the sonar reads of the bench's signals, in the user's units. The bench stands for 50 ft of
 *  water, 60 mph, and 99 °F on one temperature plug and 10 °F on the other. */
struct tBenchReadings {
  double depth = 0;
  double speed = 0;
  double temperature1 = 0;
  double temperature2 = 0;
  int centivolts = 0;
};

struct tDigitalCheck {
  /** The model's plugs come calibrated: the first has any lukewarm sensor on it. */
  bool isCalibrated = false;
  bool hasTwoPlugs = true;
  /** In the second round the two temperatures have changed places, and the wheel stands. */
  bool isSecondRound = false;

  /** Whether the temperatures are those of the round. */
  bool HasTemperatures(const tBenchReadings& readings) const;
  /** What is out of its limits, and all readings in tenths. Empty when the unit passes. */
  tString Complaint(const tBenchReadings& readings) const;
};
