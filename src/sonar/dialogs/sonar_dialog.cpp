#include "sonar/dialogs/sonar_dialog.h"

#include "core/text/translate.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/number_entry.h"

bool tSonarDialog::IsChecked(int box) const { return Control<tCheckBox>(box).IsChecked(); }

void tSonarDialog::Check(int box, bool on) { Control<tCheckBox>(box).SetChecked(on); }

void tSonarDialog::Offer(int list, std::initializer_list<const char*> names) {
  for (const char* name : names) Control<tDropDownList>(list).AddItem(Tr(name));
}

void tSonarDialog::ShowNumber(int entry, int highest, int value) {
  Control<tNumberEntry>(entry).SetFormat(0, highest);
  Control<tNumberEntry>(entry).SetValue(value);
}

int tSonarDialog::Number(int entry) const { return Control<tNumberEntry>(entry).GetValue(); }
