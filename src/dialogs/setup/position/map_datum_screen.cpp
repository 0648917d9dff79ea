#include "core/geo/datum.h"
#include "core/geo/position_settings.h"
#include "dialogs/setup/position/position_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "graphics/graphics.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"

namespace {

enum { kDatums, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::ListBox, kDatums, {16, 32, 608, 432}},
    {tControlKind::Title, kTitle, {}, "Map Datum"},
};

class tMapDatumScreen : public tSettingsDialog {
 public:
  explicit tMapDatumScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {640, 480}, kPositionSettings.number) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    for (const tDatum& datum : Datums()) List().AddItem(datum.name);
    const int row = kPositionSettings.Load().datum;
    List().SetSelection(row >= 0 && row < List().Count() ? row : 0, true);
    OnControlChanged(kDatums);
  }

  /** Some name more countries than a row has room for. */
  void OnControlChanged(int) override {
    const tString name = List().GetItemText(List().Selection());
    const bool fits =
        tGraphics::GetTextExtent(List().Font(), name).width < List().GetRect().Width();
    SetHelp(kDatums, fits ? tString() : name);
  }

 private:
  tListBox& List() const { return Control<tListBox>(kDatums); }

  void TakeChoices() override {
    tPositionSettings settings = kPositionSettings.Load();
    if (settings.datum == List().Selection()) return;
    settings.datum = List().Selection();
    kPositionSettings.Save(settings);
    // The row counts, also for who only looked through the list.
    ShowNote(*this, List().GetItemText(settings.datum), kReadingMs, Tr("Map Datum"));
  }
};

}  // namespace

void AddMapDatumScreen() { AddWindow<tMapDatumScreen>(kMapDatumDialog); }
