#include "dialogs/nav/routes/routes_screen.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/stored_items_screen.h"
#include "dialogs/nav/routes/edit_route_screen.h"
#include "nav/navigator/navigator.h"
#include "services/eventgen/orphan_waypoints.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

using enum tControlKind;
enum { kNew, kList, kDeleteAll, kTitle };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Routes"},
    {PushButton, kNew, {24, 40, 169, 33}, "New Route", "Create a new route.",
     {kNew, kList, kNew, kDeleteAll}},
    {PushButton, kDeleteAll, {216, 40, 169, 33}, "Delete All", "Delete all the routes.",
     {kDeleteAll, kList, kNew, kDeleteAll}},
    {ColumnList, kList, {24, 96, 465, 321}, "Saved Routes",
     "Choose a route by pressing the ENT key.", {kNew, kList, kList, kList}},
};
// clang-format on

class tRoutesScreen : public tStoredItemsScreen {
 public:
  explicit tRoutesScreen(const tWindowOrder& order)
      : tStoredItemsScreen(order, {513, 441}, kList, "(There are no routes saved)") {
    events = {kNavigationEvent};  // the mark of the route that is followed
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    Select(FollowedRoute());
    OnDataChanged();
    if (store->GetRouteCount() > 0) SetFocus(kList);
  }

  void OnControlActivated(int id) override {
    if (id == kNew) OpenItem(kNoItem);
    if (id == kDeleteAll) AskFirst(*this, Tr("Delete all routes?"), DeleteAll);
  }

 private:
  static void DeleteAll() {
    Navigator().OnAllRoutesDeleted();
    tDataStorageProxy()->DeleteAllRoutes();
    DeleteOrphanWaypoints();
    Shell().NotifyDisplaySettingsChanged();
  }

  int ItemCount() const override { return store->GetRouteCount(); }
  int ItemAt(int position) const override { return store->GetRouteAt(position); }

  void OpenItem(int route) override {
    EditRoute(*this, route, [this](int stored) { Select(stored); });
  }

  void AddColumns(tColumnList& list) override {
    const auto name = [this](int row) { return store->GetRouteName(ItemOfRow(row)); };
    const auto legs = [this](int row) {
      const int count = store->GetRoutePointCount(ItemOfRow(row));
      return IntText(count) + " " + (count == 1 ? Tr("Leg") : Tr("Legs"));
    };
    const auto mark = [this](int row) { return InUseMark(ItemOfRow(row) == FollowedRoute()); };
    list.AddColumn({.from = 0, .to = 239, .text = name});
    list.AddColumn({.from = 240, .to = 405, .text = legs});
    list.AddColumn({.from = 406, .to = 436, .isIcon = true, .icon = mark});
  }

  const tDataStorageProxy store = {};
};

}  // namespace

void AddRoutesScreen() { AddWindow<tRoutesScreen>(kRoutesDialog); }
