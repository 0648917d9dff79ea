#pragma once

#include <optional>

#include "core/date_time.h"
#include "dialogs/nav/common/date_lists.h"
#include "dialogs/setup/settings_dialog.h"

/** The time where the user is, and how he reads it. Shows the running clock, which goes on from
 *  what he enters and is set when he leaves. Once a receiver has told the
 *  place, it guesses the zone of a unit that has not been told any. */
class tTimeSettingsScreen : public tSettingsDialog {
 public:
  explicit tTimeSettingsScreen(const tWindowOrder& order);
  void BuildControls() override;
  void Open() override;
  void OnTimer(int event) override;
  void OnEnt(bool pressed) override;
  void OnExit(bool pressed) override;
  void OnControlChanged(int id) override;
  void OnControlActivated(int id) override;
  void OnDataChanged() override;
  tString Complaint() const override;

 protected:
  void TakeChoices() override;

 private:
  void ShowLocalTime();
  void TakeEntered(int id);
  tDateTime Now() const;

  tDateLists date;
  tDateTime localTime;
  /** How far the time that the user has entered lies ahead of UTC, in seconds. */
  std::optional<std::int32_t> ahead;
};
