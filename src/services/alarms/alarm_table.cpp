#include "services/alarms/alarm_table.h"

#include <algorithm>

namespace {

constexpr int kStays = tAlarmRow::kUntilCleared;
constexpr int kSoundOnly = tAlarmRow::kSoundOnly;
using enum tAlarmTune;
using enum tConcerned;

constexpr tAlarmId kGains[] = {kPositionAcquiredAlarm, kDgpsAcquiredAlarm, kWaasAcquiredAlarm};
constexpr tAlarmId kLosses[] = {kSimulatorAlarm, kPositionLostAlarm, kGpsSearchAlarm,
                                kDgpsLostAlarm,  kWaasLostAlarm,     kAnchorUnwatchedAlarm};
constexpr auto kBriefLosses = std::span(kLosses).first<5>();
constexpr tAlarmId kTenMinutes[] = {kLogTenMinutesAlarm};
constexpr tAlarmId kLowBattery[] = {kLowBatteryAlarm};

// In the order of their numbers.
constexpr tAlarmRow kRows[] = {
    {kDeepAlarm, Sonar, "Deep Alarm", 12, kStays, Deep, 46},
    {kShallowAlarm, Sonar, "Shallow Alarm", 25, kStays, Shallow, 47},
    {kZoneAlarm, Sonar, "", 1, kSoundOnly, Zone, 48, {}, true},
    {kSmallFishAlarm, Sonar, "", 2, kSoundOnly, HighChirp, 49},
    {kMediumFishAlarm, Sonar, "", 2, kSoundOnly, MiddleChirp, 50},
    {kLargeFishAlarm, Sonar, "", 2, kSoundOnly, LowChirp, 51},
    {kLowestChirpAlarm, Sonar, "", 2, kSoundOnly, LowestChirp, 52},
    {kLogTenMinutesAlarm, Sonar,
     "Less than 10 minutes remaining of data logging to the MMC card or Harddrive.", 10, kStays,
     LogEnds, 62},
    {kLogFiveMinutesAlarm, Sonar,
     "Less than 5 minutes remaining of data logging to the MMC card or Harddrive.", 10, kStays,
     LogEnds, 63, kTenMinutes},
    {kGpsSearchAlarm, Gps, "GPS Auto Search", 10, 5, Lost, 54, kGains},
    {kPositionLostAlarm, Gps, "Position Lost", 15, 5, Lost, 54, kGains},
    {kPositionAcquiredAlarm, Gps, "Position Acquired", 10, 5, Acquired, 53, kLosses},
    {kDgpsLostAlarm, Gps, "DGPS Lost", 10, 5, Lost, 54, kGains},
    {kDgpsAcquiredAlarm, Gps, "DGPS Acquired", 10, 5, Acquired, 53, kLosses},
    {kArrivalAlarm, Gps, "Arrival Alarm", 10, kStays, Arrival, 55},
    {kOffCourseAlarm, Gps, "Off Course Alarm Limit Crossed", 10, kStays, OffCourse, 56},
    {kDestinationPassedAlarm, Gps, "Destination Passed", 10, kStays, Arrival, 55},
    {kAnchorAlarm, Gps, "Anchor Alarm", 10, kStays, Anchor, 57},
    {kSimulatorAlarm, Everybody, "Simulator Mode", 10, 3, Notice, 58},
    {kGpsSilentAlarm, Gps, "GPS Module Not Responding", 10, kStays, Notice, 58, kBriefLosses},
    {kLowBatteryAlarm, Everybody, "Low Battery", 15, kStays, Notice, 58},
    {kNoBatteriesAlarm, Everybody,
     "No Batteries - Temporary loss of external power will result in immediate power off.", 15,
     kStays, Notice, 58, kLowBattery},
    {kShutDownAlarm, Everybody, "Shut Down Imminent", 10, kStays, Notice, 58},
    {kDownTimerAlarm, Everybody, "Down Timer Expired", 10, kStays, Timer, 59},
    {kUpTimerAlarm, Everybody, "Up Timer Alarm", 10, kStays, Timer, 59},
    {kAlarmClockAlarm, Everybody, "Alarm Clock", 10, kStays, Timer, 59},
    {kStorageLowAlarm, Everybody,
     "Data storage space is low. Delete waypoints, routes, icons, or trails to free storage.", 10,
     kStays, Notice, 58},
    {kCardInsertedAlarm, Everybody, "", 30, kSoundOnly, CardIn, 60},
    {kCardRemovedAlarm, Everybody, "", 30, kSoundOnly, CardOut, 61},
    {kWaasLostAlarm, Gps, "WAAS Lost", 10, 5, Lost, 54, kGains},
    {kWaasAcquiredAlarm, Gps, "WAAS Acquired", 10, 5, Acquired, 53, kLosses},
    {kDemoModeAlarm, Everybody, "Demo Mode", 10, 5, None, 0},
    {kDisclaimerAlarm, Everybody, "", 10, kStays, Notice, 58},
    {kMapNoticeAlarm, Everybody, "", 10, kStays, Notice, 58},
    {kCardFullAlarm, Everybody, "", 10, kStays, Notice, 58, {}, false, true},
    {kBusDeviceAlarm, Everybody, "", 10, kStays, Deep, 134},
    {kHighFluidAlarm, Everybody, "High Fluid Alarm", 10, kStays, Deep, 110},
    {kLowFluidAlarm, Everybody, "Low Fluid Alarm", 10, kStays, Shallow, 111},
    {kSecondCardInsertedAlarm, Everybody, "", 30, kSoundOnly, CardIn, 60},
    {kSecondCardRemovedAlarm, Everybody, "", 30, kSoundOnly, CardOut, 61},
    {kRadarLostAlarm, Everybody, "Radar communications lost!  Turning off power to radar.", 20,
     kStays, Notice, 130},
    {kRadarFaultAlarm, Everybody,
     "Radar HW error detected!  Turning off power to radar.  Please contact customer service.", 20,
     kStays, Notice, 131},
    {kBusUpdateAlarm, Everybody, "", 10, 5, Notice, 58},
    {kNoticeAlarm, Everybody, "", 9, kStays, Notice, 58},
    {kAnchorUnwatchedAlarm, Gps, "Position Lost", 15, kStays, Anchor, 57, kGains},
    {kUnstoredCallAlarm, Everybody, "", 20, kStays, Notice, 58},
};
constexpr bool AreInOrder() {
  int id = 0;
  return std::ranges::all_of(kRows, [&](auto& row) { return row.id == id++; });
}
static_assert(std::size(kRows) == kAlarms && AreInOrder(), "a row for each alarm, in their order");

}  // namespace

const tAlarmRow* FindAlarmRow(int alarm) {
  return alarm >= 0 && alarm < kAlarms ? &kRows[alarm] : nullptr;
}
