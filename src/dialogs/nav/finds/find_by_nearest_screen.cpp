#include "dialogs/nav/finds/find_by_nearest_screen.h"

#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/common/compass.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "dialogs/nav/finds/categories.h"
#include "dialogs/nav/finds/place_texts.h"
#include "dialogs/nav/finds/search_centre.h"
#include "map/database/database_proxy.h"
#include "map/search/search_bridge.h"
#include "ui/toolkit/bearing_text.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/distance_text.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"

namespace {

enum { kList, kTitle, kFilter, kSubcategory };
using enum tControlKind;
// clang-format off
constexpr tControlTemplate kControls[] = {
    {NameEntry, kFilter, {16, 44, 240, 49}, "Name Filter",
     "Find the name by selecting one letter at a time. Press enter to choose a name from the list.",
     {}, 0, 11},
    {DropDownList, kSubcategory, {280, 44, 301, 49}, "Sub-Category",
     "Select the category to search under.", {}, 0, 11},
    {ColumnList, kList, {16, 112, 768, 472}, "",
     "Find the name in the list and press ENT.",
     {.up = kFilter, .left = kFilter, .right = kSubcategory}},
    {Title, kTitle, {}, "Find By Nearest"},
};
// clang-format on

constexpr int kMostResults = 40;
constexpr int kLongestFilter = 30;
constexpr int kFiguresFont = 29;

/** The list that both kinds share. A row's distance and bearing are worked out when it is drawn, so
 *  that following the boat costs the same with 1,000 rows as with ten. */
class tFindByNearestScreen : public tWindow {
 public:
  tFindByNearestScreen(const tRef<tWindow>& parent, tCategoryChoice choice)
      : tWindow(parent, kFindByNearestDialog, tSize{800, 600}), choice(std::move(choice)) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    if (centre.isBoat) events.push_back(kNavigationEvent);
    List().AddColumn({.to = List().GetRect().Width() - 2 * tRowList::kScrollBarWidth});
    List().AddCell(0, Tr("(Calculating nearest waypoints)"));
    SetFocus(kList);
    Search();
  }

  void OnDataChanged() override { milesToShown = kUnitSettings.Load().Distance().factor; }

  void OnTimer(int event) override {
    if (event != kNavigationEvent) return;
    centre = tSearchCentre::Boat();
    constexpr double kMile = 1;  // after which others may be the nearest
    const bool isFar = tWay(searchedFrom, centre.position).nauticalMiles > kMile;
    if (!isFar || isBusy || ShownAs() == kShowUnderPopup) return;
    searchedFrom = centre.position;
    SearchAgain();
  }

  void OnItemChosen(int) override {
    if (rows.empty()) return Beep();
    const tRow& row = rows[List().Selection()];
    OpenWaypointInfo(*this, {.waypoint = row.waypoint, .object = row.object, .choice = choice});
  }

  void Draw() override {
    tWindow::Draw();
    if (isBusy) DrawBusyMark(*this);
  }

 protected:
  struct tRow {
    tString name;
    tLatLon position;
    int iconSet = 0, symbol = 0;
    tSharedHandle object = {};
    int waypoint = kNoItem;

    bool IsSamePlace(const tRow& other) const {
      return waypoint == other.waypoint &&
             (waypoint != kNoItem || (name == other.name && position == other.position));
    }
  };

  virtual void Search() = 0;
  /** While the user has the list before him. */
  virtual void SearchAgain() { Search(); }

  tColumnList& List() const { return Control<tColumnList>(kList); }

  /** The list takes their room, and Left and Right turn its pages. */
  void HideFilters() {
    Control(kFilter).SetVisible(false);
    Control(kSubcategory).SetVisible(false);
    tRect room = List().GetRect();
    room.top = Control(kFilter).GetRect().top;
    List().SetRect(room);
  }

  /** Rows of an earlier search are better than no screen. */
  void Await(bool isAsked) {
    isBusy = CheckAsked(*this, isAsked);
    if (!isBusy && rows.empty()) Close();
  }

  /** At least one. The selection stays on its place, and on the nearest while a search goes on. */
  void SetRows(std::vector<tRow> found, bool goesOn = false) {
    auto same = found.end();
    if (rows.empty()) {
      AddColumns();
    } else if (const int selected = List().Selection(); selected > 0 || !goesOn) {
      same = std::ranges::find_if(found,
                                  [&](const tRow& row) { return row.IsSamePlace(rows[selected]); });
    }
    const auto followed = static_cast<int>(same - found.begin());
    rows = std::move(found);
    List().SetRowCount(static_cast<int>(rows.size()));
    if (followed < List().Count()) List().SetSelection(followed);
  }

  tSearchCentre centre = tSearchCentre::Now();
  bool isBusy = false;

 private:
  void AddColumns() {
    tColumnList& list = List();
    list.Clear();
    list.AddColumn({.to = 24,
                    .isIcon = true,
                    .centred = true,
                    .icon = [this](int row) { return rows[row].symbol; },
                    .iconSet = [this](int row) { return rows[row].iconSet; }});
    const auto add = [&](int from, int to, const char* title, int font, auto text) {
      list.AddColumn({.from = from, .to = to, .title = Tr(title), .font = font, .text = text});
    };
    add(25, 483, "Name", list.Font(),
        [this](int row) { return ObjectText(rows[row].name, rows[row].object); });
    add(484, 613, "Distance", kFiguresFont,
        [this](int row) { return FormatDistance(WayTo(row).nauticalMiles * milesToShown); });
    add(614, 736, "Bearing", kFiguresFont, [this](int row) {
      return FormatBearing(compass.Shown(WayTo(row).bearing, centre.position));
    });
  }

  tWay WayTo(int row) const { return {centre.position, rows[row].position}; }

  const tCategoryChoice choice;
  tLatLon searchedFrom = centre.position;
  std::vector<tRow> rows;
  tCompass compass;
  double milesToShown = 1;
};

class tNearestWaypointsScreen : public tFindByNearestScreen {
 public:
  using tFindByNearestScreen::tFindByNearestScreen;

  void Open() override {
    events = {kNearestWaypointsEvent, kUserDataEvent};
    HideFilters();
    tFindByNearestScreen::Open();
  }

  void OnTimer(int event) override {
    tFindByNearestScreen::OnTimer(event);
    if (event == kUserDataEvent) Search();
    if (event == kNearestWaypointsEvent && isBusy) TakeAnswer();
  }

  void OnHide() override {
    if (isBusy) SearchBridge().nearestWaypoints.Cancel();
  }

 private:
  void Search() override {
    Await(SearchBridge().RequestNearestWaypoints(centre.position, kMostResults));
  }

  void TakeAnswer() {
    auto& slot = SearchBridge().nearestWaypoints;
    const auto found = slot.Take();
    if (!found) {
      // Another list of this kind, over or under this one, has had it.
      if (!slot.IsBusy()) Search();
      return;
    }
    isBusy = false;
    if (found->empty()) return Close();
    std::vector<tRow> near;
    for (const tNameResult& one : *found) {
      near.push_back({one.name, one.position, 0, one.symbol, {}, one.waypoint});
    }
    SetRows(std::move(near));
  }
};

class tNearestObjectsScreen : public tFindByNearestScreen {
 public:
  tNearestObjectsScreen(const tRef<tWindow>& parent, const tNearestRequest& request)
      : tFindByNearestScreen(parent, request.choice), group(*request.group), name(request.name) {}

  void Open() override {
    events = {kNearestObjectsEvent, kMapContentEvent};
    name.IsEmpty() ? OfferFilters() : HideFilters();
    tFindByNearestScreen::Open();
  }

  void OnTimer(int event) override {
    tFindByNearestScreen::OnTimer(event);
    if (isBusy && event == kNearestObjectsEvent) TakeAnswer();
    // Another card may have come or gone. That also ends a search without an answer, though it may
    // still be running.
    if (event == kMapContentEvent) SearchAgain();
  }

  void OnControlChanged(int id) override {
    if (id == kFilter) SetFilter(Filter().GetText());
    if (id == kSubcategory && !IsEditing()) SetSubcategory(Subcategories().GetSelection());
  }

  void OnHide() override {
    if (isBusy) SearchBridge().places.Cancel();
  }

 private:
  tNameEntry& Filter() const { return Control<tNameEntry>(kFilter); }
  tDropDownList& Subcategories() const { return Control<tDropDownList>(kSubcategory); }

  void OfferFilters() {
    List().EnableHorizontalScroll(false);
    Filter().SetFormat(kLongestFilter);
    Subcategories().AddItem(Tr("Entire Category"));
    Subcategories().SetSelection(0);
    layers = ListedLayers(group.name, tCategoryUse::Finding);
    for (const tMapLayer& layer : layers) {
      Subcategories().AddItem(CategoryText(layer.name));
      if (group.matchQualifier && layer.name == group.qualifier) {
        Subcategories().SetSelection(Subcategories().GetCount() - 1);
      }
    }
    Subcategories().SetVisible(layers.size() > 1);
  }

  void SetSubcategory(int item) {
    const tString chosen = item > 0 ? layers[item - 1].name : tString();
    if (chosen == group.qualifier) return;
    group = {group.name, chosen, item > 0};
    SetFilter(filter);
  }

  /** Where very many names begin alike, it is quicker to look around first and at the names then. */
  void SetFilter(const tString& text) {
    constexpr int kTooManyNames = 2000;
    filter = text;
    List().SetSelection(0);
    goesByIndex = !filter.IsEmpty() && tDatabaseProxy().CountNameMatches(
                                           group.name, group.qualifier, group.matchQualifier,
                                           filter + "*") < kTooManyNames;
    Search();
  }

  void SearchAgain() override {
    isAskedAgain = true;
    Search();
  }

  void Search() override {
    tPlacesQuery query{group, goesByIndex ? filter + "*" : filter, goesByIndex, centre.position,
                       kMostResults};
    if (!name.IsEmpty()) {
      query.text = name;
      query.byName = true;
    }
    Await(SearchBridge().RequestSearchAll(query));
  }

  void TakeAnswer() {
    const auto found = SearchBridge().places.Take();
    if (!found) return;
    isBusy = !found->isFinal;
    std::vector<tRow> near;
    for (const tPlaceResult& one : found->places) {
      near.push_back({one.name, one.position, one.iconSet, one.symbol, one.object});
    }
    if (!near.empty()) return SetRows(std::move(near), !std::exchange(isAskedAgain, false));
    if (found->isFinal) filter.IsEmpty() ? SayNothingFound() : Widen();
  }

  /** First to any distance, then a letter at a time, until something is found. */
  void Widen() {
    if (goesByIndex) filter.Truncate(filter.Length() - 1);
    goesByIndex = !filter.IsEmpty();
    // While he writes, he passes letters that lead nowhere.
    if (!Filter().IsEditing()) Filter().SetText(filter);
    Search();
  }

  void SayNothingFound() {
    const tString category = CategoryText(group.name);
    Close();
    ShowError(*this, !name.IsEmpty()        ? Tr("No items found with the name %s.", {name})
                     : group.matchQualifier ? Tr("No %s items found in the %s category.",
                                                 {CategoryText(group.qualifier), category})
                                            : Tr("No items found in the %s category.", {category}));
  }

  tSearchGroup group;
  const tString name;
  std::vector<tMapLayer> layers;
  tString filter;
  bool goesByIndex = false;
  bool isAskedAgain = false;
};

}  // namespace

void OpenFindByNearest(tWindow& parent, const tNearestRequest& request) {
  if (request.group) {
    OpenPopup<tNearestObjectsScreen>(tRef<tWindow>(&parent), request);
  } else {
    OpenPopup<tNearestWaypointsScreen>(tRef<tWindow>(&parent), request.choice);
  }
}
