#pragma once

enum class tRadarState { Off, TurningOn, WarmingUp, Standby, Transmitting };

/** What menus ask of the scanner. The radar service fills it when it starts; until then the unit has
 *  no scanner, which is off. For any task. */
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
