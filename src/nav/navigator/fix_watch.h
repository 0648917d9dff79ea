#pragma once

#include "nav/gps/gps_fix.h"

/** Decides whether the unit knows where it is, and how well, and tells the user when that changes. */
class tFixWatch {
 public:
  /** Makes of a new fix what the unit goes by. It goes on by the last one for some seconds while
   *  there is none. */
  void Judge(tGpsFix& now, const tGpsFix& last);
  /** The unit has been switched on: a cold receiver takes some minutes. */
  void AwaitFirst() { secondsLeft = 180; }
  /** The position has just been lost, as a receiver may lose it for some seconds. */
  void AwaitNext() { secondsLeft = 30; }
  /** True when the time for a fix is over. */
  bool OnSecond() { return secondsLeft > 0 && --secondsLeft == 0; }

 private:
  void WatchCorrections(tGpsFix& now, const tGpsFix& last);

  int secondsLeft = 0;
  int missedCorrections = 0;
};
