#include "dialogs/nav/radar_target_dialog.h"

#include "core/text/translate.h"
#include "dialogs/nav/map_dialogs.h"
#include "graphics/graphics.h"
#include "radar/radar_manager.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;
enum { kName, kSymbol, kColour, kClearTrail, kRemove, kTitle };

constexpr tControlTemplate kControls[] = {
    {NameEntry, kName, {16, 36, 321, 57}, "Target Name", "", {.down = kSymbol}},
    {PushButton, kSymbol, {20, 108, 161, 37}, "Choose Symbol"},
    {DropDownList, kColour, {20, 164, 169, 57}, "Trail Color"},
    {PushButton, kClearTrail, {204, 180, 133, 41}, "Clear Trail", "", {kSymbol, kRemove}},
    {PushButton, kRemove, {20, 244, 169, 41}, "Remove Target"},
    {Title, kTitle, {}, "Target Information"},
};

class tRadarTargetWindow : public tWindow {
 public:
  tRadarTargetWindow(const tWindowOrder& order, const tRadarTargetLabel& target)
      : tWindow(order, tSize{357, 305}), target(target) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    Control<tNameEntry>(kName).SetText(target.name);
    for (int colour = kBlack; colour <= kWhite; ++colour) Colours().AddItem(ColourName(colour));
    Colours().SetSelection(target.colour);
  }

  void OnControlChanged(int id) override {
    if (id == kName) target.name = Control<tNameEntry>(kName).GetText();
    if (id == kColour && Colours().GetSelection() >= 0) target.colour = Colours().GetSelection();
  }

  void OnControlActivated(int id) override {
    if (id == kSymbol) {
      OpenDialog(*this, kSymbolPickerDialog,
                 tSymbolChoice{target.symbol, [this](int symbol) { target.symbol = symbol; }});
    } else if (id == kRemove) {
      AskFirst(*this, Tr("Are you sure you want to delete this radar target?"), [this] {
        Radar().DeleteTarget(target.key);
        Close();
      });
    }
  }

  void TakeEntries() override {
    Radar().UpdateTarget(target);
    System().PostEvent(kUserDataEvent);  // maps are drawn anew
  }

 private:
  tDropDownList& Colours() const { return Control<tDropDownList>(kColour); }

  tRadarTargetLabel target;
};

}  // namespace

void AddRadarTargetDialog() {
  AddWindow(kRadarTargetDialog, [](const tWindowOrder& order) -> tRef<tWindow> {
    const auto* target = std::any_cast<tRadarTargetLabel>(&order.subject);
    return MakeRef<tRadarTargetWindow>(order,
                                       target ? *target : tRadarTargetLabel{.key = -1, .name = {}});
  });
}
