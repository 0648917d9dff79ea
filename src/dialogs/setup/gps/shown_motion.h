#pragma once

#include "core/unit_settings.h"
#include "dialogs/nav/common/compass.h"
#include "userdata/settings/gps_receiver.h"

/** Course and speed of the simulated boat as the user reads and sets them: whole numbers, in the
 *  units that he has when this is made. */
struct tShownMotion {
  static constexpr int kFastest = 999;

  /** 0 to 359, true or magnetic. */
  int Track(const tGpsSimulator& boat);
  /** Any number of degrees will do. */
  void SetTrack(tGpsSimulator& boat, int degrees);
  int Speed(const tGpsSimulator& boat) const;
  void SetSpeed(tGpsSimulator& boat, int speed) const;

  tUnitSettings units = kUnitSettings.Load();
  tCompass compass;
};
