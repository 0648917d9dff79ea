#include "dialogs/setup/system_dialogs.h"

#include "dialogs/setup/card_error_notice.h"
#include "dialogs/setup/language_screen.h"
#include "dialogs/setup/screen_settings_screen.h"
#include "dialogs/setup/sounds_screen.h"
#include "dialogs/setup/time_settings_screen.h"
#include "dialogs/setup/transparency_screen.h"
#include "dialogs/setup/units_screen.h"
#include "ui/toolkit/window_factory.h"

void AddSystemDialogs() {
  AddWindow<tScreenSettingsScreen>({kDialogWindow, 5});
  AddWindow<tSoundsScreen>({kDialogWindow, 6});
  AddWindow<tLanguageScreen>({kDialogWindow, 12});
  AddWindow<tCardErrorNotice>({kDialogWindow, 22});
  AddWindow<tTransparencyScreen>({kDialogWindow, 28});
  AddWindow<tUnitsScreen>({kDialogWindow, 66});
  AddWindow<tTimeSettingsScreen>({kDialogWindow, 2013});
}
