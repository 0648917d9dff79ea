#include "dialogs/service/factory/test_screen.h"

#include "core/text/translate.h"
#include "dialogs/service/factory/test_launcher.h"
#include "ui/toolkit/text_entry.h"

tTestScreen::tTestScreen(const tWindowOrder& order) : tWindow(order, tSize{800, 600}) {
  opaque = true;
}

void tTestScreen::OnExit(bool pressed) {
  if (pressed || IsClosing()) return;
  if (auto* launcher = dynamic_cast<tTestModeLauncher*>(Parent().Get())) launcher->RunNextTest();
  Close();
}

void tTestScreen::CreateReadouts(std::span<const tControlTemplate> templates) {
  CreateControls(templates);
  for (const tControlTemplate& row : templates) {
    if (tControl* control = FindControl(row.id)) control->SetFocusable(false);
  }
}

void tTestScreen::SetField(int id, const tString& text) { Control<tTextEntry>(id).SetText(text); }

void tTestScreen::SetVerdict(int id, bool hasPassed) {
  SetField(id, hasPassed ? Tr("Passed") : Tr("Failed"));
}
