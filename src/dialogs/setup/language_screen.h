#pragma once

#include "dialogs/setup/settings_dialog.h"

/** Which language the unit speaks. A new unit asks this first. */
class tLanguageScreen : public tSettingsDialog {
 public:
  explicit tLanguageScreen(const tWindowOrder& order);
  void BuildControls() override;
  void Open() override;
  void HandleKey(int code) override;

 protected:
  /** The shell builds everything anew in the new language, so this waits until the user leaves. */
  void TakeChoices() override;
};
