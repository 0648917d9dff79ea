#pragma once

/** How much of the water a sonar chart shows, in feet. */
struct tSonarRange {
  float upperLimit = 0;
  float lowerLimit = 60;
  bool isAutomatic = false;
};

/** What services ask of the sonar, which enters itself before the tasks start. Without one nothing
 *  happens. */
class tSonarControl {
 public:
  virtual ~tSonarControl() = default;
  /** Of the preset in use. */
  virtual tSonarRange Range() { return {}; }
  virtual void SetRange(const tSonarRange&) {}
  /** No more pings, until the user wants them again. */
  virtual void SwitchOff() {}
};

tSonarControl& SonarControl();
/** Null puts the quiet one back. */
void SetSonarControl(tSonarControl* sonar);
