#pragma once

#include "nav/serial/serial_settings.h"

/** Lets a slow port take what was sent before more comes: at 1200 bits a second the chosen sentences
 *  go out every 8 seconds, at 2400 every 4, at 4800 every 2. The slowest port that has its output on
 *  decides. */
class tOutputPace {
 public:
  /** Asked once a second. */
  bool IsDue(const tSerialPortSettings& ports);

 private:
  int secondsWaited = 0;
};
