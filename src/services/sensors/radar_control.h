#pragma once

enum class tRadarState { Off, TurningOn, WarmingUp, Standby, Transmitting };

/** What menus, the PWR key and the unit's power-off ask of the scanner. The radar enters itself
 *  before the tasks start; without one the unit has no scanner, which is off. For any task. */
class tRadarControl {
 public:
  virtual ~tRadarControl() = default;
  virtual tRadarState GetState() { return tRadarState::Off; }
  virtual void PowerOn() {}
  virtual void PowerOff() {}
};

tRadarControl& RadarControl();
/** Null puts the quiet one back. */
void SetRadarControl(tRadarControl* control);
