#include <algorithm>

#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/finds/exit_info_screen.h"
#include "dialogs/nav/finds/find_by_name_screen.h"
#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/finds/place_texts.h"
#include "dialogs/nav/finds/search_centre.h"
#include "dialogs/nav/map_dialogs.h"
#include "map/search/roads/exits.h"
#include "map/search/search_bridge.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"

namespace {

enum { kHighway, kExits, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::NameEntry, kHighway, {24, 32, 593, 57}, "Highway"},
    {tControlKind::ColumnList, kExits, {24, 104, 593, 353}, "Exit##of a highway"},
    {tControlKind::Title, kTitle, {}, "Find Exit"},
};

/** The exits of the nearest highway, or of any other, in the order in which the user comes to them. */
class tFindExitScreen : public tWindow {
 public:
  explicit tFindExitScreen(const tWindowOrder& order) : tWindow(order, tSize{640, 480}) {
    events = {kNearestHighwayEvent, kHighwayIndexEvent, kHighwayNamesEvent, kObjectAtCursorEvent};
    choice = SubjectOf<tPickerRequest>(order).choice;
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    centre = tSearchCentre::Now();
    Exits().AddColumn({.to = 564});
    SetFocus(kHighway);
    Await(SearchBridge().RequestPlaceAtPosition(tMercatorPoint(centre.position)));
  }

  void OnTimer(int) override {
    tSearchBridge& search = SearchBridge();
    if (const auto exit = search.exit.Take()) OpenExitInfo(*this, *exit, choice);
    if (highway) return;
    // Far from any highway, the first of all is as good as another.
    if (const auto nearest = search.nearestHighway.Take()) {
      *nearest ? SetHighway(**nearest) : Await(search.RequestHighwayIndexStart());
    }
    if (const auto first = search.firstHighway.Take()) {
      *first ? Await(search.RequestHighwayIndexWindow(**first, 1, 0)) : SayNoHighways();
    }
    if (const auto names = search.highwayNames.Take()) {
      names->empty() ? SayNoHighways() : SetHighway(names->front().key);
    }
  }

  void OnEnt(bool pressed) override {
    if (Focus() != kHighway) return tWindow::OnEnt(pressed);
    if (pressed) return;
    OpenFindByName(*this, {.source = tFindRequest::tSource::Highways,
                           .street = highway,
                           .onStreet = [this](const tMapSearchKey& key) { SetHighway(key); }});
  }

  void OnExit(bool pressed) override {
    if (pressed) return;
    if (Focus() != kExits) return Close();
    SetFocus(kHighway);
    RequestRedraw();
  }

  void OnItemChosen(int) override {
    CheckAsked(*this, SearchBridge().RequestHighwayExit(exits[Exits().Selection()].reference));
  }

  void Draw() override {
    tWindow::Draw();
    if (!highway) DrawBusyMark(*this);
  }

  void OnHide() override {
    tSearchBridge& search = SearchBridge();
    search.nearestHighway.Cancel();
    search.firstHighway.Cancel();
    search.highwayNames.Cancel();
    search.exit.Cancel();
  }

 private:
  tColumnList& Exits() const { return Control<tColumnList>(kExits); }

  /** Without a highway there is nothing to show. */
  void Await(bool isAsked) {
    if (!CheckAsked(*this, isAsked)) Close();
  }

  void SayNoHighways() {
    Close();
    ShowError(*this, "No highway exit data present.");
  }

  void SetHighway(const tMapSearchKey& key) {
    highway = key;
    Control<tNameEntry>(kHighway).SetText(StreetText(key));
    const auto next =
        FindNextExit(tMercatorPoint(centre.position),
                     centre.isBoat ? std::optional(centre.course) : std::nullopt, key);
    exits = ListHighwayExits(key);
    if (next && next->isReversed) std::ranges::reverse(exits);
    const auto selected =
        std::ranges::find(exits, next.value_or(tNextExit()).reference, &tExitEntry::reference);
    if (selected == exits.end()) return Close();

    Exits().ClearRows();
    for (const tExitEntry& exit : exits) {
      Exits().AddCell(0, ExitText(exit.label, exit.mile) + " " + exit.text2);
    }
    Exits().SetSelection(static_cast<int>(selected - exits.begin()), true);
  }

  tCategoryChoice choice;
  tSearchCentre centre;
  std::optional<tMapSearchKey> highway;
  std::vector<tExitEntry> exits;
};

}  // namespace

void AddFindExitScreen() { AddWindow<tFindExitScreen>(kFindExitDialog); }
