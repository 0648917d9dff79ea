#pragma once

/** News that windows listen for: tSystem::PostEvent sends them, a window lists what it wants. */
enum tSystemEvent : int {
  kTimerEvent = 0,    // the window's own timer (tWindow::StartTimer)
  kBlinkEvent = 1,    // once a second, for marks that blink
  kBusDataEvent = 2,  // a device of the NMEA 2000 network, or its data

  // Sonar
  kSonarColumnEvent = 3,
  kDepthEvent = 4,
  kWaterTemperatureEvent = 5,
  kWaterSpeedEvent = 6,
  kSonarGainEvent = 7,
  kSonarSettingsEvent = 8,
  kSonarPageSettingsEvent = 9,

  // Position
  kNavigationEvent = 10,
  kSatellitesEvent = 11,
  kGpsSecondEvent = 12,
  kReceiverStatusEvent = 13,

  // Map pictures
  kPlotPartEvent = 14,
  kPlotDoneEvent = 15,
  kPlotIdleEvent = 16,

  // Answers of the search service
  kObjectAtCursorEvent = 17,
  kWaypointAtCursorEvent = 18,
  kTrailAtCursorEvent = 19,
  kIconAtCursorEvent = 20,
  kTargetAtCursorEvent = 21,
  kSunMoonEvent = 22,
  kNearestWaypointsEvent = 23,
  kNearestObjectsEvent = 24,
  kTrailRouteEvent = 25,
  kIntersectionsEvent = 26,
  kStreetsEvent = 27,
  kNameListEvent1 = 28,
  kNameListEvent2 = 29,
  kNameListEvent3 = 30,
  kNameListEvent4 = 31,
  kNameListEvent5 = 32,
  kNameListEvent6 = 33,
  kHighwayNamesEvent = 34,
  kNearestHighwayEvent = 35,
  kHighwayIndexEvent = 36,

  // Cards and files
  kVolumesEvent = 37,
  kCardNoticeEvent = 38,
  kUserDataLoadingEvent = 39,  // a percentage, then the end with its result
  kUserDataLoadedEvent = 40,
  kUserDataSavingEvent = 41,
  kUserDataSavedEvent = 42,

  kHeartbeatEvent = 43,  // every 805 ms
  kAddressesEvent = 44,
  kRouteLengthEvent = 45,
  kUserDataEvent = 46,  // waypoints, icons, routes, trails or settings
  kMapContentEvent = 47,
  kNameSearchEvent = 48,
  kTideEvent = 49,
  kCurrentEvent = 50,
  kFrameEvent = 51,  // every 50 ms while the unit is not busy
  kMenuStateEvent = 52,
  kMapViewEvent = 53,
  kServiceEvent = 54,
  kLayoutLoadingEvent = 56,
  kLayoutLoadedEvent = 57,
  kLayoutSavingEvent = 58,
  kLayoutSavedEvent = 59,
};
