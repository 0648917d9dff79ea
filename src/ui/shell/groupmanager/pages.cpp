// What the GroupManager does with the pages that it shows.

#include "ui/shell/groupmanager/group_manager.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/shell/modes/default_pages.h"
#include "ui/shell/modes/mode_server.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/system.h"

namespace {

constexpr int kLastInMenu = 32767;

}  // namespace

bool tGroupManager::IsInFactoryTest() const { return pages.Mode() == kFactoryTestMode; }

bool tGroupManager::SelectModeGroup(int mode, int group) {
  if (!IsPageUseful(mode, group)) return false;
  if (!pages.Show(mode, group, canvas)) {
    AddMissingPages();
    ModeServer().Load();
    if (!pages.Show(mode, group, canvas)) return false;
  }
  OpenPages();
  return true;
}

/** The stored page is no longer offered: any that the user may choose will do. */
void tGroupManager::ShowAnyPages() {
  for (const tModeEntry& mode : ModeServer().Modes()) {
    for (const tGroupEntry& group : mode.groups) {
      if (!mode.IsShown() || !group.IsShown()) continue;
      if (pages.Show(mode.mode, group.group, canvas)) return OpenPages();
    }
  }
}

void tGroupManager::OpenPages() {
  TellShownGroup();
  if (canvas) canvas->SetRestingColours();
  for (const tWindowRecord& page : pages) page.Send(kOpenWindow);
  Refresh();
  RequestRedraw(tRedraw::Now);
}

void tGroupManager::Refresh() {
  const tWindowRecord* page = pages.InFront();
  if (!page) return;
  MenuServer().ClearPageMenu();
  page->Send(kBuildPageMenu);
  if (kPageLayoutSettings.Load().easyMode) return;
  if (pages.CountConfigurable() > 0)
    MenuServer().AddPageMenuItem({kMenuItemWindow, kCustomizeItem}, kLastInMenu);
}

void tGroupManager::SelectNextWindow() {
  const int next = pages.NextSelectable();
  if (next == tPageGroup::kNone || next == pages.Selected()) return System().Beep();
  pages.Select(next);
  pages.StoreSelected();
  Refresh();
  settingsChanged = true;
  RequestRedraw(tRedraw::Now);
}
