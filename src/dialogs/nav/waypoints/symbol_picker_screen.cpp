#include "dialogs/nav/waypoints/symbol_picker_screen.h"

#include "core/text/translate.h"
#include "dialogs/nav/map_dialogs.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/user_symbols.h"

namespace {

using enum tControlKind;
enum { kSymbols, kTitle };

constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Select Symbol"},
    {ListBox, kSymbols, {8, 28, 319, 254}, "Icons"},
};

/** The symbols between belong to the unit itself. */
constexpr int kFirstOwnSymbol = kMapObjectSymbol, kLastOwnSymbol = 10061;

class tSymbolPickerScreen : public tWindow {
 public:
  explicit tSymbolPickerScreen(const tWindowOrder& order)
      : tWindow(order, tSize{334, 290}), choice(SubjectOf<tSymbolChoice>(order)) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    List().ShowIcons();
    List().SetChoosable(true);
    for (int symbol = kFirstUserSymbol; symbol <= kLastUserSymbol; ++symbol) {
      if (symbol >= kFirstOwnSymbol && symbol <= kLastOwnSymbol) continue;
      const int item = List().AddItem("", symbol);
      if (symbol == choice.first) List().SetSelection(item);
    }
    OnControlChanged(kSymbols);
  }

  void OnControlChanged(int) override { SetHelp(kSymbols, Tr(UserSymbolName(Selected()))); }

  void OnItemChosen(int) override {
    Close();
    if (choice.onChosen) choice.onChosen(Selected());
  }

 private:
  tListBox& List() const { return Control<tListBox>(kSymbols); }
  int Selected() const { return List().GetItemTag(List().Selection()); }

  const tSymbolChoice choice;
};

}  // namespace

void AddSymbolPickerScreen() { AddWindow<tSymbolPickerScreen>(kSymbolPickerDialog); }
