#include "map/search/names/object_names.h"

#include <algorithm>

#include "map/search/names/sorted_tables.h"
#include "map/search/objects/category_list.h"
#include "map/search/same_place.h"

namespace {

using tWalk = tMergedWalk<tCategoryList>;
using tRows = std::vector<tNearestResult>;

/** The names before a text, and those from it on. */
struct tNamesAround {
  tNamesAround(const tSearchGroup& group, const tString& text) : lists(ListsOf(maps, group)) {
    for (const tCategoryList& list : lists) {
      KernelSafePoint();
      const int place = LowerBound(list, text);
      back.Start(list, place - 1);
      forth.Start(list, place);
    }
  }

  tLoadedMaps maps;
  const std::vector<tCategoryList> lists;
  tWalk back{maps, -1}, forth{maps, 1};
};

bool AllLieAt(const tMercatorPoint& place, const tWalk::tName& name, int step) {
  for (const tWalk::tRun& run : name.runs) {
    for (int i = 0; i < run.count; ++i) {
      KernelSafePoint();
      const auto position = run.table->PositionAt(run.first + i * step);
      if (!position || !IsSamePlace(*position, place)) return false;
    }
  }
  return true;
}

/** Until there are so many rows, or the names end. */
void Fill(tRows& rows, int wanted, tWalk& walk, const tAbortFlag& abort) {
  while (std::ssize(rows) < wanted && !abort) {
    const std::optional<tWalk::tName> name = walk.Next();
    if (!name) return;
    const tRef<tAT5InfoRecord> object = name->runs.front().table->Open(name->runs.front().first);
    if (!object) continue;
    tNearestResult& row = rows.emplace_back();
    row.name = name->key;
    row.count = name->Count();
    row.samePlace = row.count == 1 || AllLieAt(object->position, *name, walk.step);
    SetObject(row, object);
  }
}

/** How well the first of the rows fits what was typed. */
int SharedLetters(const tLoadedMaps& maps, const tRows& rows, const tString& text) {
  int shared = 0;
  while (!rows.empty() && shared < text.Length() &&
         maps.Order(rows.front().name, text, shared + 1) == 0) {
    ++shared;
  }
  return shared;
}

}  // namespace

std::optional<tPage<tNearestResult>> SearchNames(const tSearchGroup& group, const tString& text,
                                                 int rows, int row, const tAbortFlag& abort) {
  if (rows < 1) return tPage<tNearestResult>();
  // One name too many is read: which of the two beside the text is selected tells the end to drop.
  tNamesAround names(group, text);
  tRows before, after;
  Fill(before, std::clamp(row, 0, rows - 1) + 1, names.back, abort);
  Fill(after, rows + 1 - std::ssize(before), names.forth, abort);
  Fill(before, rows + 1 - std::ssize(after), names.back, abort);
  if (abort) return std::nullopt;

  const bool isAfterBetter =
      SharedLetters(names.maps, after, text) > SharedLetters(names.maps, before, text) ||
      (!after.empty() && names.maps.Order(after.front().name, text, text.Length()) == 0);
  if (std::ssize(before) + std::ssize(after) > rows) {
    ((isAfterBetter && !before.empty()) || after.empty() ? before : after).pop_back();
  }
  tPage<tNearestResult> page{{before.rbegin(), before.rend()}};
  page.selected = std::max(static_cast<int>(before.size()) - (isAfterBetter ? 0 : 1), 0);
  page.rows.insert(page.rows.end(), after.begin(), after.end());
  return page;
}

int ScrollNames(const tSearchGroup& group, std::vector<tNearestResult>& page, int rows) {
  if (page.empty() || rows == 0) return 0;
  const bool isForward = rows > 0;
  const tString anchor = (isForward ? page.back() : page.front()).name;
  tNamesAround names(group, anchor);
  tWalk& walk = isForward ? names.forth : names.back;
  if (walk.Peek() && names.maps.Order(*walk.Peek(), anchor) == 0) walk.Next();
  tRows more;
  Fill(more, std::abs(rows), walk, tAbortFlag(false));

  const std::size_t size = page.size();
  if (isForward) {
    page.insert(page.end(), more.begin(), more.end());
    page.erase(page.begin(), page.end() - size);
  } else {
    page.insert(page.begin(), more.rbegin(), more.rend());
    page.resize(size);
  }
  return static_cast<int>(more.size()) * walk.step;
}
