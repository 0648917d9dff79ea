// How the user gives one page of a group more room and its neighbour less.

#include <vector>

#include "ui/shell/groupmanager/group_manager.h"
#include "ui/toolkit/system.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kNarrowestPage = 200;

/** Moves one side of all pages that touch an edge; false when one would get too small. */
bool MoveEdge(std::vector<tGroupWindow>& pages, std::int16_t tScreenPoint::*axis, int edge,
              int by) {
  for (tGroupWindow& page : pages) {
    if (page.position.*axis == edge) {
      page.position.*axis += static_cast<std::int16_t>(by);
      page.size.*axis -= static_cast<std::int16_t>(by);
    } else if (page.position.*axis + page.size.*axis == edge) {
      page.size.*axis += static_cast<std::int16_t>(by);
    }
    if (page.size.*axis < kNarrowestPage) return false;
  }
  return true;
}

}  // namespace

void tGroupManager::MoveSplit(const tWindow& page, int dx, int dy) {
  const int mode = pages.Mode(), group = pages.Group();
  const tDataStorageProxy store;
  std::vector<tGroupWindow> layout;
  for (int i = 0; i < store->GetGroupWindowCount(mode, group); ++i) {
    layout.push_back(store->GetGroupWindow(mode, group, i).value());
  }
  const tRect& place = page.Place();
  // The edge inside the screen: the right or lower one, unless the page ends at the screen's.
  const int column = place.right < 799 ? place.right + 1 : place.left;
  const int row = place.bottom < 599 ? place.bottom + 1 : place.top;
  const bool moved = dx != 0 ? column > 0 && MoveEdge(layout, &tScreenPoint::x, column, dx)
                             : row > 0 && MoveEdge(layout, &tScreenPoint::y, row, dy);
  if (!moved) return System().Beep();

  while (store->GetGroupWindowCount(mode, group) > 0) store->DeleteGroupWindow(mode, group, 0);
  for (const tGroupWindow& window : layout) store->AddGroupWindow(mode, group, window);
  store->SetGroupCurrentWindow(mode, group, pages.Selected());
  SelectModeGroup(mode, group);
}
