#include "core/text/translate.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/finds/user_waypoints.h"
#include "map/database/road_names.h"
#include "map/search/objects/map_object.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/nav_destination.h"

namespace {

enum { kList, kTitle };
using enum tControlKind;
// clang-format off
constexpr tControlTemplate kControls[] = {
    {ColumnList, kList, {16, 44, 768, 540}, "",
     "Find the name in the list and press ENT."},
    {Title, kTitle, {}, "Find Recent"},
};
// clang-format on

/** Only a name and a position are remembered: what they stood for is looked up again. */
tPlaceInfo Recognise(const tRecentFind& find) {
  const tString name = InOneLine(find.name);
  tPlaceInfo info{.place = find, .isRecent = true};
  info.waypoint = FindUserWaypoint([&](int, const tWaypoint& waypoint) {
    return waypoint.position == find.position && waypoint.name == name;
  });
  if (info.waypoint == kNoItem) info.object = FindMapObjectAt(find.position, name);
  return info;
}

class tRecentFindsScreen : public tWindow {
 public:
  explicit tRecentFindsScreen(const tWindowOrder& order) : tWindow(order, tSize{800, 600}) {
    events = {kUserDataEvent};
  }

  void BuildControls() override {
    CreateControls(kControls);
    List().AddColumn(
        {.to = 736, .text = [this](int row) { return InOneLine(ShownName(finds[row].name)); }});
  }

  void OnDataChanged() override {
    finds = kRecentDestinations.Load().finds;
    List().SetRowCount(static_cast<int>(finds.size()));
    if (!finds.empty() || IsClosing()) return;
    Close();
    ShowNote(*this, Tr("You have not navigated anywhere yet."), kReadingMs, Tr("Recent Finds"));
  }

  void OnTimer(int) override { OnDataChanged(); }

  void OnItemChosen(int) override { OpenWaypointInfo(*this, Recognise(finds[List().Selection()])); }

 private:
  tColumnList& List() const { return Control<tColumnList>(kList); }

  std::vector<tRecentFind> finds;
};

}  // namespace

void AddRecentFindsScreen() { AddWindow<tRecentFindsScreen>(kFindByNearestDialog); }
