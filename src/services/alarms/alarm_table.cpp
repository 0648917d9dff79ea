#include "services/alarms/alarm_table.h"

namespace {

constexpr int kStays = tAlarmRow::kUntilCleared;
constexpr int kSoundOnly = tAlarmRow::kSoundOnly;
using enum tAlarmTune;

constexpr tAlarmId kGains[] = {kPositionAcquiredAlarm, kDgpsAcquiredAlarm, kWaasAcquiredAlarm};
constexpr tAlarmId kLosses[] = {kSimulatorAlarm, kPositionLostAlarm, kGpsSearchAlarm,
                                kDgpsLostAlarm,  kWaasLostAlarm,     kAnchorUnwatchedAlarm};
constexpr auto kBriefLosses = std::span(kLosses).first<5>();
constexpr tAlarmId kTenMinutes[] = {kLogTenMinutesAlarm};
constexpr tAlarmId kLowBattery[] = {kLowBatteryAlarm};

// In the order of their numbers.
constexpr tAlarmRow kRows[] = {
    {kDeepAlarm, "Deep Alarm", 12, kStays, Deep, 46},
    {kShallowAlarm, "Shallow Alarm", 25, kStays, Shallow, 47},
    {kZoneAlarm, "", 1, kSoundOnly, Zone, 48, {}, true},
    {kSmallFishAlarm, "", 2, kSoundOnly, HighChirp, 49},
    {kMediumFishAlarm, "", 2, kSoundOnly, MiddleChirp, 50},
    {kLargeFishAlarm, "", 2, kSoundOnly, LowChirp, 51},
    {kSoundAlarm6, "", 2, kSoundOnly, LowestChirp, 52},
    {kLogTenMinutesAlarm,
     "Less than 10 minutes remaining of sonar chart logging to the MMC card or Harddrive.", 10,
     kStays, LogEnds, 62},
    {kLogFiveMinutesAlarm,
     "Less than 5 minutes remaining of sonar chart logging to the MMC card or Harddrive.", 10,
     kStays, LogEnds, 63, kTenMinutes},
    {kGpsSearchAlarm, "GPS Auto Search", 10, 5, Lost, 54, kGains},
    {kPositionLostAlarm, "Position Lost", 15, 5, Lost, 54, kGains},
    {kPositionAcquiredAlarm, "Position Acquired", 10, 5, Acquired, 53, kLosses},
    {kDgpsLostAlarm, "DGPS Lost", 10, 5, Lost, 54, kGains},
    {kDgpsAcquiredAlarm, "DGPS Acquired", 10, 5, Acquired, 53, kLosses},
    {kArrivalAlarm, "Arrival Alarm", 10, kStays, Arrival, 55},
    {kOffCourseAlarm, "Off Course Alarm Limit Crossed", 10, kStays, OffCourse, 56},
    {kDestinationPassedAlarm, "Destination Passed", 10, kStays, Arrival, 55},
    {kAnchorAlarm, "Anchor Alarm", 10, kStays, Anchor, 57},
    {kSimulatorAlarm, "Simulator Mode", 10, 3, Notice, 58},
    {kGpsSilentAlarm, "GPS Module Not Responding", 10, kStays, Notice, 58, kBriefLosses},
    {kLowBatteryAlarm, "Low Battery", 15, kStays, Notice, 58},
    {kNoBatteriesAlarm,
     "No Batteries - Temporary loss of external power will result in immediate power off.", 15,
     kStays, Notice, 58, kLowBattery},
    {kShutDownAlarm, "Shut Down Imminent", 10, kStays, Notice, 58},
    {kDownTimerAlarm, "Down Timer Expired", 10, kStays, Timer, 59},
    {kUpTimerAlarm, "Up Timer Alarm", 10, kStays, Timer, 59},
    {kAlarmClockAlarm, "Alarm Clock", 10, kStays, Timer, 59},
    {kStorageLowAlarm,
     "Data storage space is low. Delete waypoints, routes, icons, or trails to free storage.", 10,
     kStays, Notice, 58},
    {kCardInsertedAlarm, "", 30, kSoundOnly, CardIn, 60},
    {kCardRemovedAlarm, "", 30, kSoundOnly, CardOut, 61},
    {kWaasLostAlarm, "WAAS Lost", 10, 5, Lost, 54, kGains},
    {kWaasAcquiredAlarm, "WAAS Acquired", 10, 5, Acquired, 53, kLosses},
    {kDemoModeAlarm, "Demo Mode", 10, 5, None, 0},
    {kDisclaimerAlarm, "", 10, kStays, Notice, 58},
    {kMapNoticeAlarm, "", 10, kStays, Notice, 58},
    {kCardFullAlarm, "", 10, kStays, Notice, 58, {}, false, true},
    {kBusDeviceAlarm, "", 10, kStays, Deep, 134},
    {kHighFluidAlarm, "High Fluid Alarm", 10, kStays, Deep, 110},
    {kLowFluidAlarm, "Low Fluid Alarm", 10, kStays, Shallow, 111},
    {kSoundAlarm38, "", 30, kSoundOnly, CardIn, 60},
    {kSoundAlarm39, "", 30, kSoundOnly, CardOut, 61},
    {kRadarLostAlarm, "Radar communications lost!  Turning off power to radar.", 20, kStays, Notice,
     130},
    {kRadarFaultAlarm,
     "Radar HW error detected!  Turning off power to radar.  Please contact customer service.", 20,
     kStays, Notice, 131},
    {kBusUpdateAlarm, "", 10, 5, Notice, 58},
    {kNoticeAlarm43, "", 9, kStays, Notice, 58},
    {kAnchorUnwatchedAlarm, "Position Lost", 15, kStays, Anchor, 57, kGains},
    {kUnstoredCallAlarm, "", 20, kStays, Notice, 58},
};
static_assert(std::size(kRows) == kAlarms);

}  // namespace

const tAlarmRow* FindAlarmRow(int alarm) {
  return alarm >= 0 && alarm < kAlarms ? &kRows[alarm] : nullptr;
}
