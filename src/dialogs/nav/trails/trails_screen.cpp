#include "dialogs/nav/trails/trails_screen.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/stored_items_screen.h"
#include "dialogs/nav/map_dialogs.h"
#include "dialogs/nav/trails/trail_options_screen.h"
#include "nav/navigator/navigator.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/map_view.h"
#include "userdata/settings/trail_recording.h"

namespace {

using enum tControlKind;
enum { kNew, kOptions, kDeleteAll, kList, kTitle };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Trails"},
    {PushButton, kNew, {24, 40, 145, 33}, "New Trail", "Create a new trail.",
     {kNew, kList, kNew, kOptions}},
    {PushButton, kOptions, {192, 40, 145, 33}, "Trail Options",
     "Set options for collecting trail points.", {kOptions, kList, kNew, kDeleteAll}},
    {PushButton, kDeleteAll, {360, 40, 145, 33}, "Delete All", "Delete all the trails.",
     {kDeleteAll, kList, kOptions, kDeleteAll}},
    {ColumnList, kList, {24, 96, 489, 313}, "Saved Trails",
     "Choose a trail by pressing the ENT key.", {kNew, kList, kList, kList}},
};
// clang-format on

constexpr tUnit kCheckMark(0, 0x80);

class tTrailsScreen : public tStoredItemsScreen {
 public:
  explicit tTrailsScreen(const tWindowOrder& order)
      : tStoredItemsScreen(order, {537, 433}, kList, "(There are no trails saved)") {
    events = {kUserDataEvent, kBlinkEvent};  // the recorder adds points, and trails
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    if (!kMapLayers.Load().trails) {
      ShowNote(
          *this,
          "The trail category is turned off on the map. To see any trails on the map, you must "
          "turn on the category in the Map Categories menu.");
    }
    tPageLayoutSettings layout = kPageLayoutSettings.Load();
    if (!layout.trailsOpened) {
      layout.trailsOpened = 1;
      kPageLayoutSettings.Save(layout);
    }
    Control(kOptions).SetEnabled(layout.use != tPageLayoutSettings::kDirectionsOnly);
    Select(Navigator().trail.ActiveTrail());
  }

  void OnTimer(int) override { OnDataChanged(); }

  void OnControlActivated(int id) override {
    if (id == kNew) OpenItem(kNoItem);
    if (id == kOptions) OpenTrailOptions(*this);
    if (id == kDeleteAll) AskFirst(*this, Tr("Delete all trails?"), DeleteAll);
  }

  void TakeEntries() override { Shell().NotifyDisplaySettingsChanged(); }

 private:
  static void DeleteAll() {
    tDataStorageProxy()->DeleteAllTrails();
    kActiveTrail.Save({});
    System().PostEvent(kUserDataEvent);
  }

  int ItemCount() const override { return store->GetTrailCount(); }
  int ItemAt(int position) const override { return store->GetTrailAt(position); }

  void OpenItem(int trail) override {
    OpenDialog(*this, kEditTrailDialog,
               tTrailToShow{trail, [this](int stored) { Select(stored); }});
  }

  void AddColumns(tColumnList& list) override {
    const auto visible = [this](int row) {
      return store->GetTrailVisible(ItemOfRow(row)) ? tString(kCheckMark) : tString();
    };
    const auto name = [this](int row) { return store->GetTrailName(ItemOfRow(row)); };
    const auto points = [this](int row) {
      const int count = store->GetTrailPointCount(ItemOfRow(row));
      return IntText(count) + " " + (count == 1 ? Tr("Point") : Tr("Points"));
    };
    const auto mark = [this](int row) {
      return InUseMark(Navigator().trail.Extends(ItemOfRow(row)));
    };
    list.AddColumn({.from = 4, .to = 34, .text = visible});
    list.AddColumn({.from = 35, .to = 298, .text = name});
    list.AddColumn({.from = 299, .to = 430, .text = points});
    list.AddColumn({.from = 431, .to = 460, .isIcon = true, .centred = true, .icon = mark});
  }

  const tDataStorageProxy store = {};
};

}  // namespace

void AddTrailsScreen() { AddWindow<tTrailsScreen>(kTrailsDialog); }
