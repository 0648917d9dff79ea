#include "core/geo/position_format.h"
#include "core/text/translate.h"
#include "dialogs/nav/map_dialogs.h"
#include "dialogs/setup/position/position_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "nav/present.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

constexpr int kLines = 3;
enum { kLeft, kRight, kMapFix, kLoran, kLeftExample, kRightExample = kLeftExample + kLines };

constexpr int kDigitsFont = 29;
// clang-format off
constexpr tControlTemplate kControls[] = {
    {ListBox, kLeft, {24, 32, 289, 281}, "Coordinate System",
     "Select the primary coordinate system to use.", {kLeft, kMapFix, kLeft, kRight}},
    {ListBox, kRight, {336, 32, 289, 281}, "Coordinate System 2",
     "Select the coordinate system to use for the second position window.",
     {kRight, kLoran, kLeft, kRight}},
    {Label, kLeftExample + 0, {32, 328, 273, 25}, "", "", {}, 0, kDigitsFont},
    {Label, kLeftExample + 1, {32, 352, 273, 25}, "", "", {}, 0, kDigitsFont},
    {Label, kLeftExample + 2, {32, 376, 273, 25}, "", "", {}, 0, kDigitsFont},
    {Label, kRightExample + 0, {344, 328, 273, 25}, "", "", {}, 0, kDigitsFont},
    {Label, kRightExample + 1, {344, 352, 273, 25}, "", "", {}, 0, kDigitsFont},
    {Label, kRightExample + 2, {344, 376, 273, 25}, "", "", {}, 0, kDigitsFont},
    {PushButton, kMapFix, {16, 424, 297, 33}, "Setup Map Fix",
     "Set the map scale and reference point for the map fix coordinate system."},
    {PushButton, kLoran, {328, 424, 297, 33}, "Setup Loran TD",
     "Set the Loran chain and secondary stations to be used for the Loran TD coordinate system."},
};
// clang-format on

/** The list has more room than the title of a page. */
const char* NameOf(tPositionNotation notation) {
  if (notation == tPositionNotation::Mgrs) return "MGRS (Standard)";
  if (notation == tPositionNotation::MgrsOldRows) return "MGRS (Std.+10)";
  return PositionFormatName(notation);
}

/** Opened for the second notation, the left list chooses that one and the right list only follows. */
class tCoordSystemScreen : public tSettingsDialog {
 public:
  explicit tCoordSystemScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {640, 480}, kPositionSettings.number) {
    events = {kNavigationEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    for (const int id : {kLeft, kRight}) {
      List(id).EnableHorizontalScroll(false);
      for (int i = 0; i < kPositionNotations; ++i) {
        List(id).AddItem(Tr(NameOf(static_cast<tPositionNotation>(i))));
      }
    }
    if (!isForSecond) return;
    List(kLeft).SetLabel(List(kRight).GetLabel());
    List(kRight).SetFocusable(false);
    SetHelp(kLeft, Tr(kControls[kRight].help));
  }

  void OnTimer(int) override { OnDataChanged(); }

  void OnDataChanged() override {
    const tPositionFormat format(kPositionSettings.Load());
    const tLatLon here = PresentNow().nav.fix.Position();
    for (const int id : {kLeft, kRight}) {
      const tPositionNotation notation = format.*SettingOf(id);
      List(id).SetSelection(static_cast<int>(notation));
      const tPositionText example = format.FormatPosition(here, ' ', notation);
      for (int line = 0; line < kLines; ++line) {
        Control((id == kLeft ? kLeftExample : kRightExample) + line).SetLabel(example.lines[line]);
      }
    }
  }

  void OnControlChanged(int id) override {
    tPositionSettings settings = kPositionSettings.Load();
    settings.*SettingOf(id) = static_cast<tPositionNotation>(List(id).Selection());
    kPositionSettings.Save(settings);
    isMainChosen = isMainChosen || SettingOf(id) == &tPositionSettings::format;
    OnDataChanged();
  }

  void OnControlActivated(int id) override {
    OpenDialog(*this, id == kMapFix ? kMapFixDialog : kLoranTdDialog, {});
  }

 private:
  void TakeChoices() override {
    const tPositionSettings settings = kPositionSettings.Load();
    const bool hasOwnDatum = DatumOfNotation(settings.format, settings.datum) != settings.datum;
    if (!isMainChosen || !hasOwnDatum) return;
    ShowNote(*this, Tr("The datum has been changed to match the new coordinate system."),
             kReadingMs);
  }

  tListBox& List(int id) const { return Control<tListBox>(id); }

  tPositionNotation tPositionSettings::*SettingOf(int list) const {
    return list == kLeft && !isForSecond ? &tPositionSettings::format
                                         : &tPositionSettings::secondFormat;
  }

  const bool isForSecond = Key() == kSecondCoordinateSystemDialog;
  bool isMainChosen = false;
};

}  // namespace

void AddCoordSystemScreens() {
  AddWindow<tCoordSystemScreen>(kCoordinateSystemDialog);
  AddWindow<tCoordSystemScreen>(kSecondCoordinateSystemDialog);
}
