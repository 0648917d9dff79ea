#pragma once

#include <deque>

#include "services/sensors/data_value.h"

/** The last figure of each reading that somebody has asked for. A sensor that falls silent leaves it on
 *  the screen, blinking, instead of a 0 that nobody has measured. */
class tLastReadings {
 public:
  /** Keeps a valid reading. One without a value gets the last one that was kept. */
  void Complete(const tDeviceDataIdent& item, tDataValue& reading);

 private:
  struct tKept {
    tDeviceDataIdent item;
    tDataValue reading;
  };
  std::deque<tKept> kept;  // the oldest first
};
