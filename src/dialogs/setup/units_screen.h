#pragma once

#include "dialogs/setup/settings_dialog.h"

/** The units in which the user reads everything. They apply together, when he leaves. */
class tUnitsScreen : public tSettingsDialog {
 public:
  explicit tUnitsScreen(const tWindowOrder& order);
  void BuildControls() override;
  void Open() override;

 protected:
  void TakeChoices() override;
};
