#include "core/text/translate.h"
#include "dialogs/nav/finds/category_lists.h"
#include "dialogs/nav/finds/finds.h"
#include "map/database/database_proxy.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_view.h"

namespace {

/** "Map Categories Drawn". The maps are drawn anew once, when it closes. */
class tMapCategoriesScreen : public tCategoryLists {
 public:
  explicit tMapCategoriesScreen(const tWindowOrder& order)
      : tCategoryLists(order, tCategoryUse::Drawing) {}

  void BuildControls() override {
    tCategoryLists::BuildControls();
    SetTitle(Tr("Map Categories Drawn"));
    SetHelp(kCategories, Tr("Press ENT to change whether the selected category is drawn."));
    SetHelp(kParts, Tr("Press ENT to change whether the selected subcategory is drawn."));
  }

  void TakeEntries() override {
    if (!isChanged) return;
    tDataStorageProxy()->SaveLayers();
    tDatabaseProxy().RequestLayerRescan();
    System().PostEvent(kUserDataEvent);
  }

 private:
  std::vector<tCategory> OwnCategories() override {
    const tMapLayers drawn = kMapLayers.Load();
    const auto row = [&](const char* text, bool tMapLayers::*flag, bool isGreyed = false) {
      return tRow{Tr(text), [this, flag] { Switch(flag); }, drawn.*flag, isGreyed};
    };
    return {{row("My Waypoints", &tMapLayers::waypoints),
             {row("Names", &tMapLayers::names, !drawn.waypoints),
              row("Symbols", &tMapLayers::symbols, !drawn.waypoints),
              row("Distances", &tMapLayers::distances, !drawn.waypoints)}},
            {row("My Icons", &tMapLayers::icons)},
            {row("My Trails", &tMapLayers::trails)}};
  }

  /** For both maps, as the first one has it. */
  void Switch(bool tMapLayers::*flag) {
    const bool on = !(kMapLayers.Load().*flag);
    for (int window = 0; window < kMapWindows; ++window) {
      tMapLayers layers = kMapLayers.Load(window);
      layers.*flag = on;
      kMapLayers.Save(layers, window);
      kMapLayers.Commit(window);
    }
    ShowChange();
  }

  void OnMapCategory(const tMapLayer& group, const tMapLayer* layer) override {
    if (layer) {
      tDataStorageProxy()->SetLayerVisible(group.name, layer->name, !layer->visible);
    } else {
      tDataStorageProxy()->SetLayerGroupVisible(group.name, !group.visible);
    }
    ShowChange();
  }

  void ShowChange() {
    isChanged = true;
    OnDataChanged();
    RequestRedraw();
  }

  bool isChanged = false;
};

}  // namespace

void AddMapCategoriesScreen() { AddWindow<tMapCategoriesScreen>(kMapCategoriesDialog); }
