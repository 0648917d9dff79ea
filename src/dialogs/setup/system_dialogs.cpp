#include "dialogs/setup/system_dialogs.h"

#include "dialogs/setup/card_error_notice.h"
#include "dialogs/setup/language_screen.h"
#include "dialogs/setup/screen_settings_screen.h"
#include "dialogs/setup/sounds_screen.h"
#include "dialogs/setup/time_settings_screen.h"
#include "dialogs/setup/transparency_screen.h"
#include "dialogs/setup/units_screen.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

void AddSystemDialogs() {
  AddWindow<tScreenSettingsScreen>(kScreenDialog);
  AddWindow<tSoundsScreen>(kSoundsDialog);
  AddWindow<tLanguageScreen>(kLanguageDialog);
  AddWindow<tCardErrorNotice>(kUnknownCardDialog);
  AddWindow<tTransparencyScreen>(kTransparencyDialog);
  for (const auto& key : {kUnitsDialog, kSecondUnitsDialog}) AddWindow<tUnitsScreen>(key);
  AddWindow<tTimeSettingsScreen>(kTimeSettingsDialog);
}
