// How the GroupManager brings up the pages, at power-on and whenever they are built again.

#include <optional>

#include "core/text/translator.h"
#include "graphics/graphics.h"
#include "kernel/start.h"
#include "storage/fat/fat_files.h"
#include "ui/shell/groupmanager/group_manager.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/modes/default_pages.h"
#include "ui/shell/modes/mode_server.h"
#include "ui/shell/unit_steps.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** A card with this file lets the unit begin where the user was; without it units with maps begin
 * on the map. */
constexpr const char* kResumeFile = "A:\\LawyersStink.bin";

/** None when the unit was switched off on a page that nobody can choose, such as that of a software
 *  update: no key would lead away from it. */
std::optional<tPages> StoredPages() {
  const tDataStorageProxy store;
  const int mode = store->GetCurrentMode();
  const int group = store->GetModeCurrentGroup(mode);
  for (const tModeEntry& offered : ModeServer().Modes()) {
    const tGroupEntry* shown = offered.mode == mode ? offered.GroupOrFirst(group) : nullptr;
    if (shown) return PagesOf(mode, shown->group);
  }
  return std::nullopt;
}

bool HasResumeFile() {
  const int file = FatOpen(kResumeFile, kFatRead);
  if (file < 0) return false;
  FatClose(file);
  return true;
}

std::optional<tPages> FirstPages() {
  if (kTestsSetting.Load().on) return tPages::HardwareTest;
  constexpr tPages kMap = tPages::FullMap;
  const bool hasMap = tDataStorageProxy()->GetGroupWindowCount(ModeOf(kMap), GroupOf(kMap)) > 0;
  if (hasMap && !kPageLayoutSettings.Load().gpsHidden && !HasResumeFile()) return kMap;
  return StoredPages();
}

}  // namespace

void tGroupManager::Start() {
  started = true;
  Translator().SetLanguage(kLanguageSetting.Load().Used());
  OfferPages();
  CreateScreen();
  ModeServer().Load();
  CloseAllPopups();
  if (TestMode() == tTestMode::Test) return StartFactoryTest();

  const std::optional<tPages> first = TestMode() == tTestMode::None ? FirstPages() : StoredPages();
  LoadSettings();
  if (!first || !SelectModeGroup(*first)) ShowAnyPages();
  if (TestMode() == tTestMode::LcdTest) {
    OpenWindow(kLcdTestDialog);
    return RunUnitSteps(tUnitMoment::DisplayTest);
  }
  if (TestMode() == tTestMode::TuningTest) return OpenWindow(kSonarTestDialog);
  System().RefreshAlarms();
}

void tGroupManager::StartFactoryTest() {
  tScreenOptions options = tGraphics::GetScreenOptions();
  options.brightness = 10;
  options.displayMode = 0;
  tGraphics::SetScreenOptions(options);
  kTestsSetting.Save({true});
  kTestsSetting.Commit();
  kDemoModeSetting.Save({false});
  WriteDefaultPages();
  ModeServer().Load();
  RunUnitSteps(tUnitMoment::FactoryTest);

  // The user's pages stay chosen for the first start at home.
  const std::optional<tPages> stored = StoredPages();
  LoadSettings();
  SelectModeGroup(tPages::FactoryTest);
  if (!stored) return;
  const tDataStorageProxy store;
  store->SetCurrentMode(ModeOf(*stored));
  store->SetModeCurrentGroup(ModeOf(*stored), GroupOf(*stored));
}

void tGroupManager::LoadSettings() {
  popupHelp = kPopupHelpSetting.Load().on;
  const tLanguageSetting setting = kLanguageSetting.Load();
  appliedLanguage = setting.Used();
  Translator().SetLanguage(appliedLanguage);
  const bool hasUser =
      !kDemoModeSetting.Load().on && !kTestsSetting.Load().on && TestMode() == tTestMode::None;
  if (setting.language == tLanguage::NotSet && hasUser) OpenWindow(kLanguageDialog);
}

void tGroupManager::SetLanguage(tLanguage to) {
  if (to == appliedLanguage) return;
  appliedLanguage = to == tLanguage::NotSet ? tLanguage::English : to;
  kLanguageSetting.Commit();
  Translator().SetLanguage(appliedLanguage);
  MenuServer().CloseAllMenus();
  tGroupManagerProxy().Start();
}
