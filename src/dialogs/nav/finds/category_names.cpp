#include "dialogs/nav/finds/category_names.h"

#include <algorithm>

#include "core/settings_record.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "dialogs/nav/finds/find_by_nearest_screen.h"
#include "dialogs/nav/finds/place_texts.h"
#include "map/database/road_names.h"
#include "map/search/names/object_names.h"
#include "map/search/search_bridge.h"
#include "ui/toolkit/notices.h"

namespace {

struct tLastName {
  tString text;
  void Fields(auto& record) { record.Text(text); }
};
constexpr tSettingsRecord<tLastName> kLastName{
    .number = 82, .whenMissing = tSettingsRecord<tLastName>::WriteAndCommit};

constexpr int kRowsAboveMatch = 2;

}  // namespace

tCategoryNames::tCategoryNames(tWindow& screen, const tFindRequest& request)
    : screen(screen), group(request.group), choice(request.choice), text(kLastName.Load().text) {}

bool tCategoryNames::Fill(int visibleRows) {
  height = visibleRows;
  // Rows that are there stay good, since scrolling goes by their names. A change of cards ends a
  // search without an answer, though it may still be running.
  if (isWaiting || page.empty()) Search(text);
  return !page.empty() || CheckAsked(screen, isWaiting);
}

void tCategoryNames::Search(const tString& written) {
  text = written;
  isWaiting = SearchBridge().RequestNameSearch(group, text, height, kRowsAboveMatch);
}

bool tCategoryNames::TakeAnswer() {
  auto answer = isWaiting ? SearchBridge().names.Take() : std::nullopt;
  if (!answer) return true;
  isWaiting = false;
  page = std::move(answer->rows);
  sight.selected = answer->selected;
  Show();
  if (page.empty()) ShowError(screen, Tr("No map with the required data."));
  return !page.empty();
}

bool tCategoryNames::Move(int rows) {
  if (page.empty() || isWaiting) return false;
  const int last = static_cast<int>(page.size()) - 1;
  const int wanted = sight.selected + rows;
  const bool staysInPage = std::abs(rows) == 1 && wanted >= 0 && wanted <= last;
  const int scrolled =
      staysInPage ? 0 : ScrollNames(group, page, std::clamp(rows, -last - 1, last + 1));
  const int to = std::clamp(wanted - scrolled, 0, last);
  if (scrolled == 0 && to == sight.selected) return false;
  sight.selected = to;
  if (scrolled != 0) Show();
  text = sight.rows[to].name;
  return true;
}

void tCategoryNames::Show() {
  sight.rows.clear();
  for (const tNearestResult& found : page) {
    const tString name = InOneLine(found.name);
    const tString shown = found.samePlace
                              ? ObjectText(name, found.object)
                              : name + " (" + Tr("%s items", {IntText(found.count)}) + ")";
    sight.rows.push_back({name, shown, found.iconSet, found.symbol});
  }
}

void tCategoryNames::Choose() {
  const tNearestResult& found = page[sight.selected];
  if (found.samePlace) return OpenWaypointInfo(screen, {.object = found.object, .choice = choice});
  OpenFindByNearest(screen, {.group = group, .name = found.name, .choice = choice});
}

void tCategoryNames::End() {
  if (isWaiting) SearchBridge().names.Cancel();
  kLastName.Save({text});
  kLastName.Commit();
}
