#pragma once

#include "ui/toolkit/window.h"

/** Sets the unit up for the test bench, and lies under the tests. */
class tTestModeLauncher : public tWindow {
 public:
  using tWindow::tWindow;

  void Open() override;
  /** Opens the next that this model has; after the last one the first. */
  void RunNextTest();

 private:
  std::size_t step = 0;
};
