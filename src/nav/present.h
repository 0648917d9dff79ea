#pragma once

#include "nav/gps/gps_news.h"
#include "nav/navigation/nav_data.h"

/** What the unit knows at the moment of where it is, and when: what pages show and sentences tell.
 *  Guarded by the mutex of the system object (services/eventgen/event_generator.h). Windows hear of
 *  news by kNavigationEvent, kGpsSecondEvent, kSatellitesEvent and kReceiverStatusEvent. */
struct tPresent {
  tNavData nav;
  tGpsTime time;
  tSatelliteStatus satellites;
  tCorrectionStatus corrections;
};
tPresent& Present();

/** A copy, for those who read more than a word of it. */
tPresent PresentNow();

/** Before the tasks start. */
void StartPresent();
