#include <algorithm>

#include "core/geo/loran.h"
#include "core/geo/position_settings.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/setup/position/position_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

enum { kChain, kSecondary1, kSecondary2, kTitle };
// clang-format off
constexpr tControlTemplate kControls[] = {
    {DropDownList, kChain, {24, 32, 457, 57}, "Loran Chain Number",
     "Selects the Loran chain GRI number to be used for the Loran TD coordinate system.",
     {.down = kSecondary1}},
    {DropDownList, kSecondary1, {24, 112, 217, 57}, "Secondary Station 1",
     "Selects the first Loran secondary station within the selected Loran chain to be used for the "
     "Loran TD coordinate system."},
    {DropDownList, kSecondary2, {264, 112, 217, 57}, "Secondary Station 2",
     "Selects the second Loran secondary station within the selected Loran chain to be used for "
     "the Loran TD coordinate system."},
    {Title, kTitle, {}, "Configure Loran TD"},
};
// clang-format on

constexpr char kFirstLetter = 'V';

class tLoranTdScreen : public tSettingsDialog {
 public:
  explicit tLoranTdScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {505, 193}, kPositionSettings.number) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const tPositionSettings settings = kPositionSettings.Load();
    int stored = 0;
    for (const tLoranChain& chain : LoranChains()) {
      if (chain.gri == settings.loranGri) stored = List(kChain).GetCount();
      List(kChain).AddItem("GRI " + IntText(chain.gri) + " - " + chain.name);
    }
    List(kChain).SetSelection(stored);
    OfferStations(kSecondary1, settings.loranSecondary1);
    OfferStations(kSecondary2, settings.loranSecondary2);
  }

  tString Complaint() const override {
    if (Letter(kSecondary1) == Letter(kSecondary2)) {
      return Tr("The two secondary stations used may not be the same.");
    }
    for (const int id : {kSecondary1, kSecondary2}) {
      if (std::ranges::count(Chain().Secondaries(), Letter(id), &tLoranSecondary::letter)) continue;
      return Tr("Secondary station") + " " + List(id).GetSelectedText() + "\n" +
             Tr("does not exist for this Loran chain.");
    }
    return {};
  }

 private:
  tDropDownList& List(int id) const { return Control<tDropDownList>(id); }
  const tLoranChain& Chain() const { return LoranChains()[List(kChain).GetSelection()]; }
  char Letter(int id) const { return static_cast<char>(kFirstLetter + List(id).GetSelection()); }

  void OfferStations(int id, char stored) {
    Offer(id, {"Victor", "Whiskey", "Xray", "Yankee", "Zulu"});
    List(id).SetSelection(std::clamp(stored - kFirstLetter, 0, List(id).GetCount() - 1));
  }

  void TakeChoices() override {
    tPositionSettings settings = kPositionSettings.Load();
    settings.loranGri = Chain().gri;
    settings.loranSecondary1 = Letter(kSecondary1);
    settings.loranSecondary2 = Letter(kSecondary2);
    kPositionSettings.Save(settings);
  }
};

}  // namespace

void AddLoranTdScreen() { AddWindow<tLoranTdScreen>(kLoranTdDialog); }
