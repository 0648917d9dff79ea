#include "dialogs/nav/waypoints/delete_icons_screen.h"

#include "core/text/translate.h"
#include "dialogs/nav/common/show_on_map.h"
#include "dialogs/nav/map_dialogs.h"
#include "map/plotter/shown_map.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/user_symbols.h"

namespace {

using enum tControlKind;
enum { kAll, kBySymbol, kFromMap, kTitle };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Delete Icons"},
    {PushButton, kAll, {24, 40, 281, 33}, "Delete All Icons", "Delete all the icons."},
    {PushButton, kBySymbol, {24, 96, 281, 33}, "Delete By Symbol", "Delete icons by symbol type."},
    {PushButton, kFromMap, {24, 152, 281, 33}, "Delete From Map", "Delete icons from the map."},
};
// clang-format on

class tDeleteIconsScreen : public tWindow {
 public:
  explicit tDeleteIconsScreen(const tWindowOrder& order) : tWindow(order, tSize{329, 209}) {}

  void BuildControls() override { CreateControls(kControls); }
  void Open() override { Control(kFromMap).SetEnabled(!IsMapBorrowed()); }

  void OnControlActivated(int id) override {
    switch (id) {
      case kAll:
        return AskFirst(*this, Tr("Delete all the icons?"), [this] { DeleteAll(); });
      case kBySymbol:
        return OpenDialog(*this, kSymbolPickerDialog,
                          tSymbolChoice{kFirstUserSymbol, [this](int symbol) { Delete(symbol); }});
      case kFromMap:
        return HandToMap();
    }
  }

 private:
  void DeleteAll() {
    tDataStorageProxy()->DeleteAllIcons();
    System().PostEvent(kUserDataEvent);
    Close();
  }

  void Delete(int symbol) {
    const tDataStorageProxy store;
    for (int i = store->GetIconCount() - 1; i >= 0; --i) {
      const auto icon = store->GetIcon(i);
      if (icon && icon->symbol == symbol) store->DeleteIcon(i);
    }
    System().PostEvent(kUserDataEvent);
    Close();
    ShowNote(*this, Tr("All icons with the selected symbol have been deleted."));
  }

  void HandToMap() {
    CloseDialogChain();
    ShowNote(*this, Tr("Move the cursor over an icon and press the ENT key to delete it."),
             kUntilKey, Tr("Instructions"));
    tMapViewState map = kMapViewState.Load(ShownMap().window);
    map.mode = tMapMode::DeleteIcons;
    kMapViewState.Save(map, ShownMap().window);
    Shell().NotifyDisplaySettingsChanged();
  }
};

}  // namespace

void AddDeleteIconsScreen() { AddWindow<tDeleteIconsScreen>(kDeleteIconsDialog); }
