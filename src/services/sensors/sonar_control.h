#pragma once

/** What services ask of the sonar beside its settings records. It enters itself before the tasks
 *  start; without one nothing happens. */
class tSonarControl {
 public:
  virtual ~tSonarControl() = default;
  /** Percent more or less, of the first frequency. */
  virtual void ChangeSensitivity(int /*percent*/) {}
};

tSonarControl& SonarControl();
/** Null puts the quiet one back. */
void SetSonarControl(tSonarControl* sonar);
