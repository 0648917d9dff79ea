#pragma once

#include "core/settings_record.h"

/** Which pages and menus the unit offers. A change takes effect with `OfferPages`
 *  (ui/shell/modes/default_pages.h), which keeps what the user has made of his. */
struct tPageLayoutSettings {
  /** What the unit is used for: the layout mode, which pages, maps and the navigator go by. All but
   *  the first keep simulated fixes out of the trail. */
  enum tUse : std::int32_t {
    kMarine = 0,
    kDirectionsOnly = 1,  // where things lie, not when one gets there; no auto zoom
    kAviation = 2,        // the aviation layers; bearings of three digits, no small distance unit
    kCloseRange = 3,      // the small distance unit up to half of the large one
  };

  bool easyMode = false;   // only what is used most
  bool gpsHidden = false;  // a sonar unit: no maps, no navigation
  /** The layout flag, for ice fishing: the second style of flasher, and no temperature box. */
  bool iceLayout = false;
  bool unused = false;
  std::int32_t trailsOpened = 0;
  tUse use = kMarine;

  void Fields(auto& record) {
    record.Bool(easyMode, gpsHidden, iceLayout, unused).Int32(trailsOpened, use);
  }
};
inline constexpr tSettingsRecord<tPageLayoutSettings> kPageLayoutSettings{.number = 26};
