#pragma once

#include "nav/gps/gps_news.h"
#include "nav/navigator/arrival_times.h"

/** What the unit knows at the moment of where it is, and when, and how it lies to its destination:
 *  what pages show and sentences tell. Guarded by the mutex of the system object
 *  (services/eventgen/event_generator.h). Windows hear of news by kNavigationEvent, kGpsSecondEvent,
 *  kSatellitesEvent and kReceiverStatusEvent. */
struct tPresent {
  tNavData nav;
  tGpsTime time;
  /** There has been a fix, even one that is too poor for the user to go by. Before that the clock is
   *  the PC's. */
  bool isTimeSet = false;
  /** The last one that a receiver found, and when by host::TheClock(). */
  tGpsFix lastFix;
  std::int64_t lastFixMs = 0;
  /** Of the compass, in radians, east positive. */
  double variation = 0;
  tSatelliteStatus satellites;
  tCorrectionStatus corrections;

  /** The leg of `nav` leads to the destination of kNavDestination. */
  bool hasLeg = false;
  tArrivalTimes arrival;
};
tPresent& Present();

/** A copy, for those who read more than a word of it. */
tPresent PresentNow();
