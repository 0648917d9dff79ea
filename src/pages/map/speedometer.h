#pragma once

#include "core/unit_settings.h"
#include "instruments/gauges/dial_gauge.h"
#include "pages/map/boat.h"

/** The next smaller and larger end of the dial's scale; the same one where there is none. */
int SmallerSpeedScale(int highest);
int LargerSpeedScale(int highest);

/** What a map that fills the screen turns into after EXIT twice: a dial of the speed over ground, with
 *  the distance that the unit has come in its life. Its scale is kSpeedometerScale. */
class tSpeedometer {
 public:
  void Draw(tCanvas& canvas, const tRect& window, const tBoat& boat, const tUnitSettings& units);

 private:
  tDialGauge dial;
};
