#pragma once

#include "dialogs/setup/settings_dialog.h"

/** What the unit lets hear, and how loud. */
class tSoundsScreen : public tSettingsDialog {
 public:
  explicit tSoundsScreen(const tWindowOrder& order);
  void BuildControls() override;
  void Open() override;
  void OnControlChanged(int id) override;
};
