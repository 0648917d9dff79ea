#include "dialogs/setup/settings_dialog.h"

#include "core/settings_store.h"
#include "core/text/translate.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/shell.h"

void tSettingsDialog::OnEnt(bool pressed) {
  const tControl* control = FindControl(Focus());
  if (control && control->GetKind() == tControlKind::Slider) return BeepOnce();
  tWindow::OnEnt(pressed);
}

void tSettingsDialog::TakeEntries() {
  TakeChoices();
  SettingsStore().SaveSetting(record, 0);
  Shell().NotifyDisplaySettingsChanged();
}

void tSettingsDialog::Offer(int list, std::initializer_list<const char*> names) {
  for (const char* name : names) Control<tDropDownList>(list).AddItem(Tr(name));
}
