#include "ui/toolkit/item_list.h"

#include <algorithm>

#include "graphics/graphics.h"
#include "ui/toolkit/control_look.h"
#include "ui/toolkit/fitted_text.h"

namespace {
constexpr int kIndent = 16;
constexpr int kMark = 15;
}  // namespace

void tItemList::Clear() {
  rows.clear();
  List();
}

/** The row behind the last one that belongs to a branch. */
int tItemList::EndOf(int row) const {
  int end = row + 1;
  while (Exists(end) && rows[end].depth > rows[row].depth) ++end;
  return end;
}

int tItemList::AddItem(const tItem& item) {
  tRow row{item, 0};
  int at = static_cast<int>(rows.size());
  if (item.parent) {
    if (!Exists(*item.parent)) return -1;
    row.depth = rows[*item.parent].depth + 1;
    at = EndOf(*item.parent);
  }
  for (tRow& other : rows) {
    if (other.parent && *other.parent >= at) ++*other.parent;
  }
  rows.insert(rows.begin() + at, row);
  List();
  return at;
}

void tItemList::RemoveItem(int row) {
  if (!Exists(row)) return;
  const int end = EndOf(row);
  rows.erase(rows.begin() + row, rows.begin() + end);
  for (tRow& other : rows) {
    if (other.parent && *other.parent >= end) *other.parent -= end - row;
  }
  List();
}

void tItemList::List() {
  const int was = GetSelected();
  seen.clear();
  for (int row = 0; Exists(row);) {
    seen.push_back(row);
    row = rows[row].isBranch && !rows[row].expanded ? EndOf(row) : row + 1;
  }
  SetCount(static_cast<int>(seen.size()));
  if (was >= 0) Select(was);
}

int tItemList::GetSelected() const {
  const int item = Selection();
  return item >= 0 && item < static_cast<int>(seen.size()) ? seen[item] : -1;
}

void tItemList::Select(int row) {
  // The row itself, or the closed branch in which it lies.
  const auto at = std::upper_bound(seen.begin(), seen.end(), row);
  if (at != seen.begin() && Exists(row)) SetSelection(static_cast<int>(at - seen.begin()) - 1);
}

void tItemList::SetFirstVisible(int row) {
  SetTopRow(static_cast<int>(std::lower_bound(seen.begin(), seen.end(), row) - seen.begin()));
}

bool tItemList::IsChecked(int row) const { return Exists(row) && rows[row].checked; }
bool tItemList::IsExpanded(int row) const { return Exists(row) && rows[row].expanded; }
bool tItemList::IsBranch(int row) const { return Exists(row) && rows[row].isBranch; }

int tItemList::GetChildCount(std::optional<int> row) const {
  return static_cast<int>(
      std::count_if(rows.begin(), rows.end(), [&](auto& item) { return item.parent == row; }));
}

std::optional<int> tItemList::GetParent(int row) const {
  return Exists(row) ? rows[row].parent : std::nullopt;
}

void tItemList::SetItemFont(int number) {
  SetFont(number);
  SetRowHeight(tGraphics::GetFontMetrics(number).height + 6);
}

void tItemList::ShowBranch(int row) {
  const auto indexOf = [this](int at) {
    return static_cast<int>(std::ranges::lower_bound(seen, at) - seen.begin());
  };
  const int first = indexOf(row), end = indexOf(EndOf(row));
  SetTopRow(std::min(first, std::max(TopRow(), end - VisibleRows())));
}

bool tItemList::Activate(int row) {
  if (!Exists(row)) return false;
  tRow& item = rows[row];
  if (item.isBranch) {
    item.expanded = !item.expanded;
    List();
    if (item.expanded) ShowBranch(row);
    return true;
  }
  if (mode == tCheckMode::None || !item.hasCheckMark) return false;
  if (!item.checked) {
    const auto checked =
        std::count_if(rows.begin(), rows.end(), [](auto& other) { return other.checked; });
    if (mode == tCheckMode::Several && checked >= maxChecked) return false;
    if (mode == tCheckMode::Single) {
      for (tRow& other : rows) other.checked = false;
    }
  }
  item.checked = !item.checked;
  return true;
}

tAnswer tItemList::OnKey(tKey key, bool pressed) {
  if (key == tKey::Ent && !pressed && IsEditing()) {
    return Activate(GetSelected()) ? tAnswer::Chosen : tAnswer::Refused;
  }
  return tRowList::OnKey(key, pressed);
}

void tItemList::DrawItem(tCanvas& canvas, int item, const tRect& at, int textFlags) {
  const tRow& row = rows[seen[item]];
  const int middle = (at.top + at.bottom) / 2;
  int x = at.left + 6 + row.depth * kIndent + row.indent;
  if (row.isBranch) {
    DrawArrowHead(canvas, {x + 5, middle}, row.expanded ? 180 : 90, 4,
                  (textFlags & (kTextSelected | kTextNotInFront)) == kTextSelected
                      ? kColourSelectedText
                      : kColourText);
    x += kIndent;
  } else if (mode != tCheckMode::None && row.hasCheckMark) {
    const tRect box = tRect::At({x, middle - kMark / 2}, {kMark, kMark});
    DrawCheckMark(canvas, box, row.checked, IsEnabled());
    x += kMark + 6;
  }
  const tFittedText text = FitLine(row.text, Font(), at.right - x - 4);
  canvas.SelectFont(text.font);
  canvas.DrawText(x, middle + 1, text.text, kTextCapMiddle | textFlags);
}
