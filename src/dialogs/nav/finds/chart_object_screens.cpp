#include "core/text/translate.h"
#include "dialogs/nav/common/wpt_again.h"
#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/map_dialogs.h"
#include "map/database/database_proxy.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/text_view.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

enum { kGroups, kLines, kTitle };
// Down would change the selection on its way to a text that needs scrolling.
constexpr tNeighbours kToLines{.right = kLines}, kToGroups{.left = kGroups};

struct tKind {
  tControlTemplate controls[3];
  const char* nothing;
  std::optional<tChartDetails> (tDatabaseProxy::*ask)(const tSharedHandle&);
};

constexpr tKind kObjects{
    {{tControlKind::TextView, kLines, {16, 240, 608, 216}, "Properties", "", kToGroups},
     {tControlKind::ListBox, kGroups, {16, 28, 608, 205}, "Objects", "", kToLines},
     {tControlKind::Title, kTitle, {}, "Object Information"}},
    "No Objects Available",
    &tDatabaseProxy::GetChartPointObjects};

constexpr tKind kPort{
    {{tControlKind::TextView, kLines, {16, 232, 608, 232}, "Detailed Services", "", kToGroups},
     {tControlKind::ListBox, kGroups, {16, 32, 608, 177}, "Service Categories", "", kToLines},
     {tControlKind::Title, kTitle, {}, "Port Information"}},
    "No Services Available",
    &tDatabaseProxy::GetChartObjectDetails};

/** What a chart knows of a place: its objects or its kinds of services, and all about the selected. */
class tChartObjectScreen : public tWindow {
 public:
  explicit tChartObjectScreen(const tWindowOrder& order)
      : tWindow(order, tSize{640, 480}),
        kind(order.key == kPortInfoDialog ? kPort : kObjects),
        object(SubjectOf<tObjectToShow>(order).object) {}

  void BuildControls() override { CreateControls(kind.controls); }

  void Open() override {
    tDatabaseProxy database;
    if (object) details = (database.*kind.ask)(object).value_or(tChartDetails());
    if (!details.title.IsEmpty()) SetTitle(details.title);
    Groups().EnableHorizontalScroll(false);
    Groups().SetChoosable(true);
    for (const tChartDetailsGroup& group : details.groups) Groups().AddItem(group.heading);
    if (details.groups.empty()) {
      Groups().AddItem(Tr(kind.nothing));
      Groups().SetEnterable(false);
    }
    OnControlChanged(kGroups);
  }

  void OnControlChanged(int) override {
    constexpr int kLineHeight = 25;
    auto& view = Control<tTextView>(kLines);
    view.Clear();
    view.SetLineHeight(kLineHeight);
    if (!details.groups.empty()) {
      for (const tString& line : details.groups[Groups().Selection()].lines) view.AddText(line);
    }
    view.SetEnabled(view.LineCount() > 0);
  }

  /** Anchorages and caution areas cover whole harbours: from here, too, the user gets to the finds and
   *  to a new waypoint. */
  void OnItemChosen(int) override {
    Close();
    Shell().OpenWindow(kFindCategoryDialog);
  }

  void OnExit(bool pressed) override {
    if (!pressed) Close();
  }

 private:
  tListBox& Groups() const { return Control<tListBox>(kGroups); }

  const tKind& kind;
  const tSharedHandle object;
  tChartDetails details;
};

}  // namespace

void AddChartObjectScreens() {
  AddWindow<tWptAgain<tChartObjectScreen>>(kObjectInfoDialog);
  AddWindow<tWptAgain<tChartObjectScreen>>(kPortInfoDialog);
}
