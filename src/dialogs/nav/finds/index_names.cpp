#include <algorithm>

#include "core/text/translate.h"
#include "dialogs/nav/finds/name_source.h"
#include "dialogs/nav/finds/place_texts.h"
#include "map/search/names/name_index.h"
#include "ui/toolkit/notices.h"

namespace {

tNameSource::tRow HighwayRow(const tMapSearchKey& highway) {
  return {highway.name, StreetText(highway)};
}

tNameSource::tRow StreetRow(const tMapSearchKey& street) {
  tNameSource::tRow row = HighwayRow(street);
  // Such a name also finds the streets that go on from it with their kind. A highway's number has none.
  const bool standsForKinds = street.prefix == 0 && street.code2 == 0 &&
                              street.name.Find('(') < 0 && !kHighwayIndex.Find(street);
  if (standsForKinds) row.text += " (St, Ave, Pl...)";
  return row;
}

tNameSource::tRow CityRow(const tLocality& locality) { return {locality.city, CityText(locality)}; }

template <class tKey>
class tIndexNames : public tNameSource {
 public:
  using tRowOf = tRow (*)(const tKey&);

  tIndexNames(tWindow& screen, tNameIndex<tKey> index, tRowOf rowOf, const char* noData,
              std::optional<tKey> start, std::function<void(const tKey&)> onChosen)
      : screen(screen),
        index(index),
        rowOf(rowOf),
        noData(noData),
        key(std::move(start)),
        onChosen(std::move(onChosen)) {}

  /** By the name, since positions do not outlast a change of cards. */
  bool Fill(int visibleRows) override {
    height = visibleRows;
    auto start = key ? index.Find(*key) : index.FindFirst();
    if (key && !start) start = index.FindNearest(rowOf(*key).name);
    if (start && Show(*start)) return true;
    ShowError(screen, Tr(noData));
    return false;
  }

  bool Move(int rows) override {
    const auto around = index.GetWindow(position, std::abs(rows) + 2, std::max(-rows, 0));
    if (around.rows.empty()) return false;
    const int to = std::clamp<int>(around.selected + rows, 0, std::ssize(around.rows) - 1);
    return to != around.selected && Show(around.rows[to].position);
  }

  bool Spin(bool up, int cursor) override {
    const auto to = index.Spin(up, position, cursor);
    return to && index.Read(*to) != key && Show(*to);
  }

  void Rewind() override {
    if (const auto first = index.FindNearest("A")) Show(*first);
  }

  void Choose() override {
    screen.Close();
    if (onChosen) onChosen(*key);
  }

 private:
  bool Show(const tNamePosition& reached) {
    const auto page = index.GetWindow(reached, height + 1, kRowsAbove);
    if (page.rows.empty()) return false;
    position = reached;
    key = page.rows[page.selected].key;
    sight = {.selected = page.selected};
    for (const auto& row : page.rows) sight.rows.push_back(rowOf(row.key));
    if (const int all = index.Count(); all > height) {
      sight.first = std::min(index.GetMergedPosition(page.rows.front().position), all - height);
      sight.all = all;
    }
    return true;
  }

  tWindow& screen;
  const tNameIndex<tKey> index;
  const tRowOf rowOf;
  const char* const noData;
  /** The selected one. */
  std::optional<tKey> key;
  tNamePosition position;
  const std::function<void(const tKey&)> onChosen;
  int height = 1;
};

}  // namespace

std::unique_ptr<tNameSource> MakeIndexNames(tWindow& screen, const tFindRequest& request) {
  using enum tFindRequest::tSource;
  if (request.source == Cities) {
    return std::make_unique<tIndexNames<tLocality>>(
        screen, kLocalityIndex, CityRow,
        "You must load a map with city streets to search for streets in specific cities.",
        request.city, request.onCity);
  }
  const bool isStreet = request.source == Streets;
  return std::make_unique<tIndexNames<tMapSearchKey>>(
      screen, isStreet ? kStreetIndex : kHighwayIndex, isStreet ? StreetRow : HighwayRow,
      "No street data is present.", request.street, request.onStreet);
}
