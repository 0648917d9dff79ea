#pragma once

/** The unit's warnings, for System().RaiseAlarm and ClearAlarm. */
enum tAlarmId : int {
  kDeepAlarm = 0,
  kShallowAlarm = 1,
  kZoneAlarm = 2,
  kSmallFishAlarm = 3,
  kMediumFishAlarm = 4,
  kLargeFishAlarm = 5,
  kSoundAlarm6 = 6,
  kLogTenMinutesAlarm = 7,
  kLogFiveMinutesAlarm = 8,

  kGpsSearchAlarm = 9,
  kPositionLostAlarm = 10,
  kPositionAcquiredAlarm = 11,
  kDgpsLostAlarm = 12,
  kDgpsAcquiredAlarm = 13,
  kArrivalAlarm = 14,
  kOffCourseAlarm = 15,
  kDestinationPassedAlarm = 16,
  kAnchorAlarm = 17,
  kSimulatorAlarm = 18,
  kGpsSilentAlarm = 19,

  kLowBatteryAlarm = 20,
  kNoBatteriesAlarm = 21,
  kShutDownAlarm = 22,
  kDownTimerAlarm = 23,
  kUpTimerAlarm = 24,
  kAlarmClockAlarm = 25,
  kStorageLowAlarm = 26,
  kCardInsertedAlarm = 27,
  kCardRemovedAlarm = 28,
  kWaasLostAlarm = 29,
  kWaasAcquiredAlarm = 30,

  // These show the text that they are raised with.
  kDemoModeAlarm = 31,
  kDisclaimerAlarm = 32,
  kMapNoticeAlarm = 33,
  kCardFullAlarm = 34,
  kBusDeviceAlarm = 35,

  kHighFluidAlarm = 36,
  kLowFluidAlarm = 37,
  kSoundAlarm38 = 38,
  kSoundAlarm39 = 39,
  kRadarLostAlarm = 40,
  kRadarFaultAlarm = 41,
  kBusUpdateAlarm = 42,
  kNoticeAlarm43 = 43,
  kAnchorUnwatchedAlarm = 44,  // the position is lost
  kUnstoredCallAlarm = 45,     // of a vessel; shows the text that it is raised with

  kAlarms,  // how many there are: a new one stands before it
};
