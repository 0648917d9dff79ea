#include "dialogs/nav/finds/found_lists.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "core/text/number_text.h"
#include "dialogs/nav/common/compass.h"
#include "dialogs/nav/common/show_on_map.h"
#include "dialogs/nav/finds/place_texts.h"
#include "dialogs/nav/finds/questions.h"
#include "dialogs/nav/finds/search_centre.h"
#include "map/database/info_record.h"
#include "map/database/search/road_info.h"
#include "nav/navigator/navigator.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_names.h"

namespace {

struct tFound {
  tString text;
  tMercatorPoint shownAt;
  /** As a destination. */
  tString name = {};
  tMercatorPoint reachedAt = {};
  /** What the map says of the place; without one it names what lies nearest. */
  tSharedHandle object = {};
};

/** The house, for the map to name: it may stand nearer to another street than to its own. */
tSharedHandle AsObject(const tAddressResult& address, const tString& name) {
  const auto object = MakeRef<tAT5PointInfo>();
  if (!object) return {};
  object->name = name;
  object->position = address.position;
  return tSharedHandle(object);
}

struct tListKind {
  tWindowKey key;
  tSize size;
  const char* title;
  const char* help;
  /** What "Find" does. */
  void (*show)(tWindow& list, const tFound& found);
  bool offersGoTo;
};

constexpr tListKind kAddresses{
    kAddressListDialog,
    {800, 600},
    "Addresses",
    "Find the correct address and press ENT.",
    [](tWindow& list, const tFound& found) { ShowOnMap(list, {}, found.shownAt, found.object); },
    true};

constexpr tListKind kIntersections{kIntersectionsDialog,
                                   {640, 480},
                                   "Intersections",
                                   "Find the correct intersection and press ENT.",
                                   [](tWindow& list, const tFound& found) {
                                     list.CloseDialogChain();
                                     ShowOnMap(list, {}, found.shownAt);
                                   },
                                   true};

constexpr tListKind kStreets{kStreetsFoundDialog,
                             {640, 480},
                             "Streets Found",
                             "Find the correct street and press ENT.",
                             [](tWindow& list, const tFound& found) {
                               list.CloseDialogChain();
                               MoveMapTo(found.shownAt);
                               Shell().NotifyDisplaySettingsChanged();
                             },
                             false};

class tFoundListScreen : public tWindow {
 public:
  tFoundListScreen(const tRef<tWindow>& parent, const tListKind& kind, std::vector<tFound> rows)
      : tWindow(parent, kind.key, kind.size), kind(kind), rows(std::move(rows)) {}

  void BuildControls() override {
    constexpr int kTwoLines = 50, kBaseline = 21;
    const auto width = static_cast<std::int16_t>(kind.size.width - 32);
    const auto height = static_cast<std::int16_t>(kind.size.height - 48);
    const tControlTemplate controls[] = {
        {tControlKind::ColumnList, kList, {16, 32, width, height}, "", kind.help},
        {tControlKind::Title, kTitle, {}, kind.title}};
    CreateControls(controls);
    auto& list = Control<tColumnList>(kList);
    list.SetRowLayout(kTwoLines, kBaseline);
    list.AddColumn({.to = width - tRowList::kScrollBarWidth - 5});
    for (const tFound& row : rows) list.AddCell(0, row.text);
  }

  void OnItemChosen(int) override {
    const tFound& row = rows[Control<tColumnList>(kList).Selection()];
    if (!kind.offersGoTo) return kind.show(*this, row);
    AskEither(*this, "Please choose an option.", Tr("Find"), Tr("Go To"),
              [this, &row](bool onlyShows) {
                if (onlyShows) return kind.show(*this, row);
                CloseDialogChain();
                Navigator().GoToPosition(tLatLon(row.reachedAt), row.name);
                Shell().NotifyDisplaySettingsChanged();
              });
  }

 private:
  enum { kList, kTitle };

  const tListKind& kind;
  const std::vector<tFound> rows;
};

/** The nearest to the boat first. */
template <class T>
void SortByDistance(std::vector<T>& found, tMercatorPoint T::*place) {
  const tLatLon boat = tSearchCentre::Boat().position;
  std::vector<std::pair<double, std::size_t>> order;
  for (const T& one : found) {
    KernelSafePoint();
    order.emplace_back(tWay(boat, tLatLon(one.*place)).nauticalMiles, order.size());
  }
  std::ranges::sort(order);
  std::vector<T> sorted;
  for (const auto& [miles, i] : order) sorted.push_back(std::move(found[i]));
  found = std::move(sorted);
}

}  // namespace

void OpenAddressList(tWindow& parent, std::vector<tAddressResult> found) {
  constexpr std::size_t kMost = 20;
  SortByDistance(found, &tAddressResult::referencePoint);
  const bool hasMore = found.size() > kMost;
  if (hasMore) found.resize(kMost);
  std::vector<tFound> rows;
  for (const tAddressResult& address : found) {
    const tString name = IntText(address.houseNumber) + " " + StreetText(address.street);
    tString text = name;
    AppendAddressLines(text, address.locality);
    const tSharedHandle object = AsObject(address, text);
    AppendItem(text, "  ", address.postalCode);
    rows.push_back({text, address.position, name, address.referencePoint, object});
  }
  const auto list =
      OpenPopup<tFoundListScreen>(tRef<tWindow>(&parent), kAddresses, std::move(rows));
  if (!list || !hasMore) return;
  ShowNote(*list,
           "Address search returned the maximum number of items. Please narrow your search by "
           "entering a city if the desired address is not found.",
           kGlanceMs);
}

void OpenIntersectionList(tWindow& parent, std::vector<tIntersectionResult> found) {
  SortByDistance(found, &tIntersectionResult::position);
  std::vector<tFound> rows;
  for (const tIntersectionResult& crossing : found) {
    const tString name = StreetText(crossing.first) + " + " + StreetText(crossing.second);
    tString place = CityOrCounty(crossing.locality);
    if (HasStateCode(crossing.locality)) AppendItem(place, ", ", crossing.locality.state);
    AppendItem(place, "  ", crossing.postalCode);
    tString text = name;
    AppendItem(text, "\n", place);
    rows.push_back({text, crossing.position, name, crossing.position});
  }
  OpenPopup<tFoundListScreen>(tRef<tWindow>(&parent), kIntersections, std::move(rows));
}

void OpenStreetList(tWindow& parent, std::vector<tStreetResult> found) {
  SortByDistance(found, &tStreetResult::position);
  std::vector<tFound> rows;
  for (const auto& [street, locality, postalCode, position] : found) {
    tString text = StreetText(street);
    AppendItem(text, ", ", CityOrCounty(locality));
    AppendItem(text, ", ", locality.state);
    if (!HasStateCode(locality)) AppendItem(text, ", ", locality.country);
    AppendItem(text, " ", postalCode);
    rows.push_back({text, position});
  }
  OpenPopup<tFoundListScreen>(tRef<tWindow>(&parent), kStreets, std::move(rows));
}
