#pragma once

/** The unit's warnings, for System().RaiseAlarm and ClearAlarm. */
enum tAlarmId : int {
  kDeepAlarm,
  kShallowAlarm,
  kZoneAlarm,
  kSmallFishAlarm,
  kMediumFishAlarm,
  kLargeFishAlarm,
  kLowestChirpAlarm,
  kLogTenMinutesAlarm,
  kLogFiveMinutesAlarm,

  kGpsSearchAlarm,
  kPositionLostAlarm,
  kPositionAcquiredAlarm,
  kDgpsLostAlarm,
  kDgpsAcquiredAlarm,
  kArrivalAlarm,
  kOffCourseAlarm,
  kDestinationPassedAlarm,
  kAnchorAlarm,
  kSimulatorAlarm,
  kGpsSilentAlarm,

  kLowBatteryAlarm,
  kNoBatteriesAlarm,
  kShutDownAlarm,
  kDownTimerAlarm,
  kUpTimerAlarm,
  kAlarmClockAlarm,
  kStorageLowAlarm,
  kCardInsertedAlarm,
  kCardRemovedAlarm,
  kWaasLostAlarm,
  kWaasAcquiredAlarm,

  // These show the text that they are raised with.
  kDemoModeAlarm,
  kDisclaimerAlarm,
  kMapNoticeAlarm,
  kCardFullAlarm,
  kBusDeviceAlarm,

  kHighFluidAlarm,
  kLowFluidAlarm,
  kSecondCardInsertedAlarm,
  kSecondCardRemovedAlarm,
  kRadarLostAlarm,
  kRadarFaultAlarm,
  kBusUpdateAlarm,
  kNoticeAlarm,
  kAnchorUnwatchedAlarm,  // the position is lost
  kUnstoredCallAlarm,     // of a vessel; shows the text that it is raised with

  kAlarms,  // how many there are: a new one stands before it
};
