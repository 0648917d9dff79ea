// What the finds meet but seldom: a search that takes its time, odd maps, a full flash.

#include <fstream>
#include <random>

#include "bench/helm/helm.h"
#include "bench/task_bench.h"
#include "core/kernel_lock.h"
#include "dialogs/nav/common/category_choice.h"
#include "dialogs/nav/map_dialogs.h"
#include "kernel/event_flags.h"
#include "map/database/database_proxy.h"
#include "map/search/made_map.h"
#include "map/search/search_slot.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/data_storage_proxy.h"

namespace {

void HoldSearches(const tWords& words) {
  const std::string& how = words[0];
  if (how != "wait" && how != "jam" && how != "go") throw tScriptError("wait, jam or go");
  static tEventFlags* go = nullptr;
  bench::Run([&] {
    if (!go) go = new tEventFlags(1);
    if (how == "go") return void(go->Set(1));
    PostSearchWork([] { go->Wait(); });
  });
  bench::Wait(5);
  if (how == "jam") {
    bench::Run([] {
      while (PostSearchWork([] {})) continue;
    });
  }
  bench::Wait(500);
}

void AddOddMap(const tWords&) {
  constexpr int kTowns = 25;
  constexpr char kForThoseGoingEast = static_cast<char>('E' | 0x80);
  tMadeMap map;
  const mapmaker::tSymbol square{12, 12, {6, 6}, std::vector<std::uint8_t>(12 * 12, 4)};
  const auto airfield = map.Category("Aviation", square);
  map.Point("Alpha Field", {100, 100}, airfield).Point("Bravo Field", {900, 100}, airfield);
  map.Category("Wells", square);
  for (int i = 0; i < kTowns; ++i) {
    map.Street("Abbey Way", {{0, 50 * i}, {100, 50 * i}}, {"Town " + std::to_string(i)},
               {{1, {1, 9}, {}}});
  }
  map.Street("Bypass", {{-900, -50}, {900, -50}});
  map.Exit("Bypass", 7, {200, -50}, {{"Lay-by", kForThoseGoingEast, "Rest Area"}});
  std::ofstream(UnitFolder() + "/Maps0/Odd.at5", std::ios::binary) << map.Bytes();
  bench::Wait(3000);
}

void UseFor(const tWords& words) {
  if (words[0] != "aviation" && words[0] != "demo") throw tScriptError("aviation or demo");
  bench::Run([&] {
    if (words[0] == "demo") return void(kDemoModeSetting.Save({true}));
    kPageLayoutSettings.Save({.use = tPageLayoutSettings::kAviation});
    tDatabaseProxy().RequestLayerRescan();
  });
  bench::Wait(500);
}

/** Needs a waypoint, and says which it was given. */
class tExitRequester : public tWindow {
 public:
  static constexpr tWindowKey kKey{kDialogWindow, 9108};

  explicit tExitRequester(const tWindowOrder& order) : tWindow(order, tSize{400, 60}) {}

  void OnEnt(bool pressed) override {
    if (pressed) return;
    const auto take = [this](int id) {
      SetTitle("Got " + tDataStorageProxy()->GetWaypoint(id)->name);
    };
    OpenDialog(
        *this, kFindExitDialog,
        tPickerRequest{
            {.requester = tRef<tWindow>(this), .label = "Pick It", .onChooseWaypoint = take}});
  }
};

void OpenExitRequester(const tWords&) {
  bench::Run([] {
    AddWindow<tExitRequester>(tExitRequester::kKey);
    Shell().OpenWindow(tExitRequester::kKey);
  });
  bench::Wait(500);
}

void OfferItem(const tWords& words) {
  tWindowKey key;
  key.kind = kMenuItemWindow;
  key.id = static_cast<decltype(key.id)>(Number(words[0]));
  bench::Run([key] { MenuServer().AddPageMenuItem(key, -1); });
}

void FillFlash(const tWords&) {
  bench::Run([] {
    const tDataStorageProxy store;
    std::minstd_rand random;
    for (int trail = kNoItem; store->AddTrail(trail) == kStored;) {
      tTrailPoints track;
      for (int i = 0; i < tTrailList::kPointLimit; ++i) {
        track.Append({static_cast<int>(random() % 100000), static_cast<int>(random() % 100000)},
                     true);
      }
      store->SetTrailMaxPoints(trail, tTrailList::kPointLimit);
      store->SetTrailVisible(trail, false);
      store->AppendTrailPoints(trail, track);
      if (store->SaveTrail(trail) != kStored) return;
      KernelSafePoint();
    }
  });
}

const tCommands kCommands{
    {"searches", "wait|jam|go", "holds the map search up; jammed, it takes no request",
     HoldSearches},
    {"oddmap", "", "a map at 0 0: airfields, no wells, a street in 25 towns, a lay-by", AddOddMap},
    {"usefor", "aviation|demo", "what the unit takes itself to be used for", UseFor},
    {"needexit", "", "opens a screen whose ENT has the user pick a highway exit",
     OpenExitRequester},
    {"offer", "ID", "puts an item that no menu has first into that of the page", OfferItem},
    {"fillflash", "", "stores long trails until there is no room", FillFlash},
};

}  // namespace
