#pragma once

#include <deque>

#include "services/sensors/data_value.h"

/** The last figure of each reading that somebody has asked for. A sensor that falls silent leaves it on
 *  the screen, blinking, instead of a 0 that nobody has measured. */
class tLastReadings {
 public:
  /** Keeps a valid reading. One without a value gets the last one that was kept. */
  void Complete(const tDeviceDataIdent& item, tDataValue& reading);
  /** When the last one came, by host::Clock; 0 when none has. */
  std::int64_t HeardMs(const tDeviceDataIdent& item) const;

 private:
  struct tKept {
    tDeviceDataIdent item;
    tDataValue reading;
  };
  std::deque<tKept> kept;  // the oldest first
};
