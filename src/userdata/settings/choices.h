#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

/** The symbol that the user chose last, for his next waypoint; 0 until he has chosen one. */
struct tLastSymbol {
  std::int32_t symbol = 0;
  void Fields(auto& record) { record.Int32(symbol); }
};
inline constexpr tSettingsRecord<tLastSymbol> kLastSymbol{.number = 89,
                                                          .onSave = TellOwner<tLastSymbol>};

/** The highest speed on the map's speedometer, in the user's unit. */
struct tSpeedometerScale {
  std::int32_t highest = 80;
  void Fields(auto& record) { record.Int32(highest); }
};
inline constexpr tSettingsRecord<tSpeedometerScale> kSpeedometerScale{.number = 100};
