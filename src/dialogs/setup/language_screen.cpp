#include "dialogs/setup/language_screen.h"

#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/list_box.h"

namespace {

enum { kList, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::ListBox, kList, {16, 32, 241, 257}},
    {tControlKind::Title, kTitle, {}, "Language"},
};

/** Each calls itself by its own name, so that its speakers find it. */
constexpr struct {
  tLanguage language;
  const char* name;
} kOffered[] = {
    {tLanguage::English, "English"},  {tLanguage::French, "Français"},
    {tLanguage::German, "Deutsch"},   {tLanguage::Spanish, "Español"},
    {tLanguage::Italian, "Italiano"}, {tLanguage::Danish, "Dansk"},
    {tLanguage::Swedish, "Svenska"},  {tLanguage::Russian, "Русский"},
    {tLanguage::Dutch, "Nederlands"}, {tLanguage::Finnish, "Suomi"},
};

}  // namespace

tLanguageScreen::tLanguageScreen(const tWindowOrder& order)
    : tSettingsDialog(order, {273, 305}, kLanguageSetting.number) {}

void tLanguageScreen::BuildControls() { CreateControls(kControls); }

void tLanguageScreen::Open() {
  auto& list = Control<tListBox>(kList);
  const tLanguage used = kLanguageSetting.Load().Used();
  int selected = -1;  // for a language that is no longer offered
  for (const auto& [language, name] : kOffered) {
    const int item = list.AddItem(name, static_cast<int>(language));
    if (language == used) selected = item;
  }
  list.SetSelection(selected);
}

/** Who switches off has not answered: the row under the cursor is nobody's choice yet. */
void tLanguageScreen::HandleKey(int code) {
  code == kUnitGoesOff ? Discard() : tSettingsDialog::HandleKey(code);
}

void tLanguageScreen::TakeChoices() {
  const auto& list = Control<tListBox>(kList);
  if (list.Selection() < 0) return;
  const auto chosen = static_cast<tLanguage>(list.GetItemTag(list.Selection()));
  if (chosen != kLanguageSetting.Load().language) tGroupManagerProxy().SetLanguage(chosen);
}
