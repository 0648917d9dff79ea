#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

struct tRadarAlarmSettings {
  bool firstOn = false;
  std::int32_t first = 0;
  bool secondOn = false;
  std::int32_t second = 0;

  void Fields(auto& record) { record.Bool(firstOn).Int32(first).Bool(secondOn).Int32(second); }
};
inline constexpr tSettingsRecord<tRadarAlarmSettings> kRadarAlarmSettings{
    .number = 127, .onSave = TellOwner<tRadarAlarmSettings>};
