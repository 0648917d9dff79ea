#pragma once

#include "core/daylight_saving.h"
#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

/** What the user chose: a row of the GPS service's table of rules, or one of these. */
struct tTimeZoneSettings {
  static constexpr int kNoDaylightSaving = 26;
  static constexpr int kOwnRule = 27;

  int selection = kNoDaylightSaving;
  tDstRule ownRule;

  void Fields(auto& record) { record.Int32(selection).Part(ownRule); }
};

inline constexpr tSettingsRecord<tTimeZoneSettings> kTimeZoneSettings{
    .number = 88,
    .whenMissing = tSettingsRecord<tTimeZoneSettings>::Leave,
    .onSave = TellOwner<tTimeZoneSettings>};

/** The selection that the unit has made by the user's place, for as long as he leaves it at that. */
struct tSummerTimeOfPlace {
  int selection = -1;

  void Fields(auto& record) { record.Int32(selection); }
};
inline constexpr tSettingsRecord<tSummerTimeOfPlace> kSummerTimeOfPlace{
    .number = 148, .whenMissing = tSettingsRecord<tSummerTimeOfPlace>::Leave};
