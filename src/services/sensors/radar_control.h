#pragma once

/** What the scanner does, as far as it is heard. Of a lost one nobody knows whether it turns. */
enum class tRadarState { Off, TurningOn, WarmingUp, Standby, Transmitting, Lost };

/** The same in all languages. */
constexpr const char* RadarStateText(tRadarState state) {
  constexpr const char* kTexts[] = {"Off",     "Turning On", "Warming up",
                                    "Standby", "Active",     "No Active Radar Found"};
  return kTexts[static_cast<int>(state)];
}

/** As far as the unit can tell: it has told it to be, and hears nothing else. */
constexpr bool IsRadarOff(tRadarState state) {
  return state == tRadarState::Off || state == tRadarState::Lost;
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
