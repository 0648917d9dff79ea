#include "dialogs/nav/routes/edit_route_screen.h"

#include <algorithm>
#include <cmath>

#include "core/text/translate.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/common/show_on_map.h"
#include "dialogs/nav/common/stored_items_screen.h"
#include "dialogs/nav/map_dialogs.h"
#include "dialogs/nav/routes/route_objects.h"
#include "dialogs/nav/routes/route_table.h"
#include "dialogs/nav/routes/route_waypoints_screen.h"
#include "map/database/info_record.h"
#include "map/database/road_names.h"
#include "map/plotter/cursor_search.h"
#include "nav/delete_route.h"
#include "nav/navigator/navigator.h"
#include "nav/present.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_calculation.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/user_symbols.h"

namespace {

using enum tControlKind;
enum { kName, kDisplay, kNavigate, kPreview, kReverse, kDelete, kList, kTitle };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Edit Route"},
    {NameEntry, kName, {24, 32, 281, 57}, "Name", "Enter a name for the route.",
     {kName, kNavigate, kName, kDisplay}},
    {DropDownList, kDisplay, {328, 32, 281, 57}, "Display Data",
     "Selects what data should be shown for each waypoint.", {kDisplay, kReverse, kName, kDisplay}},
    {PushButton, kNavigate, {24, 112, 129, 33}, "Navigate",
     "Start navigating the route along the closest leg.", {kName, kList, kNavigate, kPreview}},
    {PushButton, kPreview, {176, 112, 129, 33}, "Preview", "View this route on the map.",
     {kName, kList, kNavigate, kReverse}},
    {PushButton, kReverse, {328, 112, 129, 33}, "Reverse",
     "Reverse the direction of travel of the route.", {kDisplay, kList, kPreview, kDelete}},
    {PushButton, kDelete, {480, 112, 129, 33}, "Delete", "Delete this route.",
     {kDisplay, kList, kReverse, kDelete}},
    {ColumnList, kList, {24, 168, 592, 288}, "Waypoints",
     "Choose or add a route leg by pressing the ENT key.", {kNavigate, kList, kList, kList}},
};
// clang-format on

constexpr int kLongestName = 20;
constexpr int kRowHeight = 29, kFigureFont = 29;
/** The rows behind the points. */
constexpr const char* kLastRows[] = {"(Press ENT to add...)", "(End of route)"};

/** What stands beside the names of the points. */
struct tRouteDisplay {
  enum tKind : int { None, Total, Legs, Times, Positions } kind = Total;

  void Fields(auto& record) { record.Int32(kind); }
  void Mend() {
    if (kind < None || kind > Positions) kind = Total;
  }
};
constexpr tSettingsRecord<tRouteDisplay> kRouteDisplay{.number = 45};
constexpr const char* kDisplayNames[] = {"None", "Total Distance/Bearing", "Leg Distance/Bearing",
                                         "Travel Time (ETE)", "Position"};

struct tRouteToEdit {
  int route = kNoItem;
  std::function<void(int route)> onStored = {};
};

class tEditRouteScreen : public tWindow {
 public:
  explicit tEditRouteScreen(const tWindowOrder& order)
      : tWindow(order, tSize{640, 480}),
        route(order.subject.has_value() ? SubjectOf<tRouteToEdit>(order).route : FollowedRoute()),
        onStored(SubjectOf<tRouteToEdit>(order).onStored) {
    events = {kNavigationEvent, kGpsSecondEvent, kUserDataEvent, kMapContentEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    if (route == kNoItem) Create();
    Control<tNameEntry>(kName).SetFormat(kLongestName);
    Control<tNameEntry>(kName).SetText(store->GetRouteName(route));
    auto& display = Control<tDropDownList>(kDisplay);
    for (const char* name : kDisplayNames) display.AddItem(Tr(name));
    display.SetSelection(kRouteDisplay.Load().kind);
    List().SetRowHeight(kRowHeight);
    List().EnableHorizontalScroll(false);
    tWindowCalculation::Join(tRef<tWindow>(this));

    table.Read(route);
    OnDataChanged();
    if (!progress) return;
    List().SetSelection(progress->point, true);
    SetFocus(kList);
  }

  void OnDataChanged() override {
    if (IsClosing() || route == kNoItem) return;
    if (!Exists()) return Discard();
    ReadProgress();
    FillList(table.Read(route, std::max(List().Selection(), 0)));
    tWindowCalculation::Wake();
  }

  void OnTimer(int event) override {
    if (event == kMapContentEvent) objects.Forget();
    event == kUserDataEvent || event == kMapContentEvent ? OnDataChanged() : ReadProgress();
  }

  /** Looking for an object in the maps may take seconds: until then its point stands for itself. */
  bool Calculate() override {
    std::unique_lock lock(Mutex());
    const auto wanted = objects.NextUnknown(table);
    if (!wanted || IsClosing()) return false;
    lock.unlock();
    const tSharedHandle object = CursorSearch().FindMapObject(wanted->position, wanted->name);
    lock.lock();
    objects.Remember(*wanted, object);
    if (object) Shell().RequestRedraw(*this, tRedraw::Lazy);
    return true;
  }

  void OnControlChanged(int id) override {
    if (id != kDisplay || IsEditing()) return;
    kRouteDisplay.Save({tRouteDisplay::tKind{Control<tDropDownList>(kDisplay).GetSelection()}});
    OnDataChanged();
  }

  void OnControlActivated(int id) override {
    switch (id) {
      case kNavigate:
        return Navigate();
      case kPreview:
        return Preview();
      case kReverse:
        store->SetRouteReversed(route, !store->GetRouteReversed(route));
        table.Read(route);  // the selection keeps its row
        Navigator().OnRouteReversed(route);
        return Shell().NotifyDisplaySettingsChanged();
      case kDelete:
        return AskFirst(*this, Tr("Delete this route?"), [this] {
          Discard();
          DeleteRoute(route);
          Shell().NotifyDisplaySettingsChanged();
        });
    }
  }

  void OnItemChosen(int) override {
    const int row = std::min(List().Selection(), table.Count());
    OpenRouteWaypoints(*this, route, row, row < table.Count() ? ObjectAt(row) : tSharedHandle());
  }

  void TakeEntries() override {
    if (!Exists()) return;
    tStoreResult result = store->SetRouteName(route, Control<tNameEntry>(kName).GetText());
    if (result == kStored) result = store->SaveRoute(route);
    CheckStored(*this, result, tStoredItem::Route);
    kRouteDisplay.Commit();
    if (onStored) onStored(route);
    Shell().NotifyDisplaySettingsChanged();
  }

 private:
  tColumnList& List() const { return Control<tColumnList>(kList); }
  bool Exists() const { return store->GetRoutePosition(route) != kNoItem; }
  tSharedHandle ObjectAt(int row) const { return objects.Of(table.At(row).waypoint); }

  void Create() {
    const tString name = store->GetDefaultRouteName();
    const tStoreResult result = store->AddRoute(route);
    if (result == kStored) {
      store->SetRouteName(route, name);
      return;
    }
    route = kNoItem;
    Discard();
    CheckStored(*this, result, tStoredItem::Route);
  }

  void ReadProgress() {
    const tPresent present = PresentNow();
    now = present.time.utc.ToSeconds();
    progress.reset();
    if (route == kNoItem || FollowedRoute() != route) return;
    progress = {kNavDestination.Load().legIndex, present.nav.timeToGo, present.nav.vmg};
  }

  void Navigate() {
    if (table.Count() == 0) return Beep();
    Navigator().FollowRoute({.route = route, .findNearest = true});
    CloseDialogChain();
  }

  /** Metres across a map that shows all points when its middle is the first one. */
  double RangeOfAll() const {
    constexpr double kBothSides = 2.8, kWiderThanHigh = 1.5;  // with some room at the edges
    double furthest = 0;                                      // in map metres
    const tMercatorPoint first = table.At(0).waypoint.position;
    for (int i = 1; i < table.Count(); ++i) {
      const tMercatorPoint point = table.At(i).waypoint.position;
      furthest = std::max({furthest, std::abs(1.0 * DifferenceX(first.x, point.x)),
                           std::abs(kWiderThanHigh * DifferenceY(first.y, point.y))});
    }
    return std::max(kCloseUpRange, kBothSides * furthest * std::cos(tLatLon(first).lat));
  }

  void Preview() {
    tMapLoan loan{.mode = tMapMode::ViewRoute, .widestRange = kCloseUpRange, .route = route};
    if (table.Count() > 0) {
      loan.cursor = table.At(0).waypoint.position;
      loan.narrowestRange = loan.widestRange = RangeOfAll();
    }
    BorrowMap(loan);
  }

  // ---- the list

  void FillList(int selected) {
    const int top = List().TopRow();
    List().Clear();
    AddColumns(kRouteDisplay.Load().kind);
    List().SetRowCount(table.Count() + static_cast<int>(std::size(kLastRows)));
    List().SetTopRow(top);
    List().SetSelection(selected);
  }

  void AddColumns(tRouteDisplay::tKind display) {
    using enum tRouteDisplay::tKind;
    constexpr int kNameEnds[] = {533, 333, 333, 219, 219};
    List().AddColumn({.from = 4,
                      .to = 34,
                      .isIcon = true,
                      .icon = [this](int row) { return SymbolAt(row).symbol; },
                      .iconSet = [this](int row) { return SymbolAt(row).set; }});
    List().AddColumn({.from = 35,
                      .to = kNameEnds[display],
                      .title = display == None ? tString() : Tr("Name"),
                      .text = [this](int row) { return NameAt(row); }});
    if (display == Total || display == Legs) {
      const bool fromFirst = display == Total;
      AddFigures(334, 433, "Distance", [=, this](int i) { return table.Distance(i, fromFirst); });
      AddFigures(434, 533, "Bearing", [this](int i) { return table.Bearing(i); });
    } else if (display == Times) {
      AddFigures(220, 376, "Travel Time (ETE)",
                 [this](int i) { return table.TravelTime(i, progress); });
      AddFigures(377, 533, "Arrival Time (ETA)",
                 [this](int i) { return table.ArrivalTime(i, progress, now); });
    } else if (display == Positions) {
      AddFigures(220, 533, "Position", [this](int i) { return table.Position(i); });
    }
    const auto mark = [this](int row) { return InUseMark(progress && progress->point == row); };
    List().AddColumn({.from = 534, .to = 563, .isIcon = true, .icon = mark});
  }

  void AddFigures(int from, int to, const char* title, std::function<tString(int)> ofPoint) {
    const auto text = [this, ofPoint = std::move(ofPoint)](int row) {
      return row < table.Count() ? ofPoint(row) : tString();
    };
    List().AddColumn(
        {.from = from, .to = to, .title = Tr(title), .font = kFigureFont, .text = text});
  }

  tString NameAt(int row) const {
    if (row >= table.Count()) return Tr(kLastRows[row - table.Count()]);
    const tSharedHandle object = ObjectAt(row);
    return InfoOf(object) ? InOneLine(InfoOf(object)->name) : table.At(row).waypoint.name;
  }

  struct tSymbol {
    int set, symbol;
  };

  tSymbol SymbolAt(int row) const {
    if (row >= table.Count()) return {0, tIconSet::kNoIcon};
    const tSharedHandle object = ObjectAt(row);
    if (const auto* point = InfoOf<tAT5PointInfo>(object)) return {point->iconSet, point->symbol};
    return {0, ShownSymbol(table.At(row).waypoint.symbol)};
  }

  const tDataStorageProxy store = {};
  int route;
  const std::function<void(int route)> onStored;
  tRouteTable table;
  tRouteObjects objects;
  std::optional<tRouteTable::tProgress> progress;
  std::int32_t now = 0;
};

}  // namespace

void EditRoute(tWindow& parent, int route, std::function<void(int route)> onStored) {
  OpenDialog(parent, kEditRouteDialog, tRouteToEdit{route, std::move(onStored)});
}

int FollowedRoute() {
  const tNavDestination destination = kNavDestination.Load();
  return destination.isActive && destination.isRoute ? destination.routeId : kNoItem;
}

void AddEditRouteScreen() { AddWindow<tEditRouteScreen>(kEditRouteDialog); }
