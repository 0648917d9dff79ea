#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

/** When the unit warns on its way. Distances in nautical miles. */
struct tGpsAlarmSettings {
  static constexpr double kTenthOfMile = 0.0868976241903323;  // statute

  bool anchorOn = false;
  double anchorRadius = 2 * kTenthOfMile;
  bool arrivalOn = true;
  double arrivalRadius = kTenthOfMile;
  bool offCourseOn = true;
  double offCourseLimit = 2 * kTenthOfMile;
  bool passedOn = true;
  bool unused = false;

  void Fields(auto& record) {
    record.Bool(anchorOn).Double(anchorRadius).Bool(arrivalOn).Double(arrivalRadius);
    record.Bool(offCourseOn).Double(offCourseLimit).Bool(passedOn, unused);
  }
  void Mend() {
    const bool isUsable = offCourseLimit >= 0.001 && offCourseLimit <= 20;
    if (!isUsable) offCourseLimit = 1;
  }
};
inline constexpr tSettingsRecord<tGpsAlarmSettings> kGpsAlarmSettings{
    .number = 24, .onSave = TellOwner<tGpsAlarmSettings>};

/** What the user asks of a fix beyond its being one. */
struct tWaasRequirement {
  bool isRequired = false;
  void Fields(auto& record) { record.Bool(isRequired); }
};
inline constexpr tSettingsRecord<tWaasRequirement> kWaasRequirement{.number = 65};

struct tWaasAlarms {
  bool on = true;
  void Fields(auto& record) { record.Bool(on); }
};
inline constexpr tSettingsRecord<tWaasAlarms> kWaasAlarms{.number = 83};
