#pragma once

#include "dialogs/setup/settings_dialog.h"

/** How bright the screen is, and in which colours it shows things. */
class tScreenSettingsScreen : public tSettingsDialog {
 public:
  explicit tScreenSettingsScreen(const tWindowOrder& order);
  void BuildControls() override;
  void Open() override;
  /** The PWR key and other units on the network set the brightness, too. */
  void OnDataChanged() override;
  void OnControlChanged(int id) override;
};
