#pragma once

enum class tRadarState { Off, TurningOn, WarmingUp, Standby, Transmitting };

/** The same in all languages. */
constexpr const char* RadarStateText(tRadarState state) {
  constexpr const char* kTexts[] = {"Off", "Turning On", "Warming up", "Standby", "Active"};
  return kTexts[static_cast<int>(state)];
}

/** What menus, the PWR key and the unit's power-off ask of the scanner. The radar enters itself
 *  before the tasks start; without one the unit has no scanner, which is off. For any task. */
class tRadarControl {
 public:
  virtual ~tRadarControl() = default;
  /** A serial port is set to "Radar", whatever the scanner is doing. */
  virtual bool IsPresent() { return false; }
  virtual tRadarState GetState() { return tRadarState::Off; }
  virtual void PowerOn() {}
  virtual void PowerOff() {}
};

tRadarControl& RadarControl();
/** Null puts the quiet one back. */
void SetRadarControl(tRadarControl* control);
