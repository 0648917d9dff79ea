#pragma once

#include "dialogs/setup/settings_dialog.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/time_zone.h"

/** When the clocks change: as in a country, which it tells in words, by the user's own rule, or
 *  never. */
class tDaylightSavingScreen : public tSettingsDialog {
 public:
  static constexpr tWindowKey kKey{kDaylightSavingDialog};

  explicit tDaylightSavingScreen(const tRef<tWindow>& parent);
  void BuildControls() override;
  void Open() override;
  void OnControlChanged(int id) override;

 private:
  void ShowChoice();
  tDstRule OwnRule() const;

  tTimeZoneSettings choice;
};
