#pragma once

#include "dialogs/setup/settings_dialog.h"

/** How much of the page is seen through what lies over it. */
class tTransparencyScreen : public tSettingsDialog {
 public:
  explicit tTransparencyScreen(const tWindowOrder& order);
  void BuildControls() override;
  void Open() override;
  void OnControlChanged(int id) override;
};
