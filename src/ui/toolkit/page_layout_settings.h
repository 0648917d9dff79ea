#pragma once

#include "core/settings_record.h"

/** Which pages and menus the unit offers. A change takes effect when the default pages are written
 *  again (ui/shell/modes/default_pages.h). */
struct tPageLayoutSettings {
  bool easyMode = false;   // only what is used most
  bool gpsHidden = false;  // a sonar unit: no maps, no navigation
  /** Sonar pages begin without a temperature box, for ice fishing. */
  bool iceLayout = false;
  bool unused = false;
  std::int32_t trailsOpened = 0;
  /** 0 for boats. 1 to 3 change units, zoom and labels; who reads it says how. */
  std::int32_t value = 0;
  /** A value: what counts is where things lie, not when one gets there. */
  static constexpr std::int32_t kDirectionsOnly = 1;

  void Fields(auto& record) {
    record.Bool(easyMode, gpsHidden, iceLayout, unused).Int32(trailsOpened, value);
  }
};
inline constexpr tSettingsRecord<tPageLayoutSettings> kPageLayoutSettings{.number = 26};
