#include "dialogs/nav/common/stored_items_screen.h"

#include <algorithm>
#include <utility>

#include "core/text/translate.h"

int tStoredItemsScreen::ItemOfRow(int row) const {
  return row >= 0 && row < std::ssize(items) ? items[row] : kNoItem;
}

void tStoredItemsScreen::OnDataChanged() {
  auto& list = Control<tColumnList>(listId);
  const int top = list.TopRow(), row = std::max(list.Selection(), 0);
  const int selected = wanted == kNoItem ? ItemOfRow(row) : std::exchange(wanted, kNoItem);
  const int count = ItemCount();
  items.clear();
  for (int i = 0; i < count; ++i) items.push_back(ItemAt(i));

  list.Clear();
  list.EnableHorizontalScroll(false);
  list.SetEnterable(count > 0);
  if (count == 0) {
    list.EndEdit();
    list.AddCell(list.AddColumn({.to = list.GetRect().Width()}), Tr(whenEmpty));
    list.SetSelection(-1);
    return;
  }
  AddColumns(list);
  list.SetRowCount(count);
  list.SetTopRow(top);
  const auto found = std::ranges::find(items, selected);
  list.SetSelection(found != items.end() ? static_cast<int>(found - items.begin())
                                         : std::min(row, count - 1));
}

void tStoredItemsScreen::OnItemChosen(int) {
  const int item = ItemOfRow(Control<tColumnList>(listId).Selection());
  if (item != kNoItem) OpenItem(item);
}
