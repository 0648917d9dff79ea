#include <algorithm>

#include "core/text/name_entry.h"
#include "dialogs/nav/common/waypoint_info.h"
#include "dialogs/nav/finds/name_source.h"
#include "dialogs/nav/finds/user_waypoints.h"

namespace {

class tWaypointNames : public tNameSource {
 public:
  tWaypointNames(tWindow& screen, tCategoryChoice choice)
      : screen(screen), choice(std::move(choice)) {}

  bool Fill(int visibleRows) override {
    const int selectedId = ids.empty() ? kNoItem : ids[sight.selected];
    Read();
    if (ids.empty()) return false;
    height = visibleRows;
    const auto same = std::ranges::find(ids, selectedId);
    Select(same != ids.end() ? static_cast<int>(same - ids.begin()) : sight.selected, sight.top);
    return true;
  }

  bool Move(int rows) override {
    const bool turnsPage = std::abs(rows) > 1;
    return Select(sight.selected + rows, sight.top + (turnsPage ? rows : 0));
  }

  bool Spin(bool up, int cursor) override {
    const int row =
        SpinNameCharacter(up, sight.rows[sight.selected].name, cursor, Names(), sight.selected);
    return row != sight.selected && Select(row, row - kRowsAbove);
  }

  /** Numbers sort before "A", and are what most waypoints are called. */
  void Rewind() override { Select(0, 0); }

  void Choose() override {
    OpenWaypointInfo(screen, {.waypoint = ids[sight.selected], .choice = choice});
  }

 private:
  void Read() {
    std::vector<std::pair<int, tRow>> found;
    FindUserWaypoint([&](int id, const tWaypoint& waypoint) {
      found.push_back({id, {waypoint.name, waypoint.name, 0, waypoint.symbol}});
      return false;
    });
    // Letter by letter, which is not the store's order where names have numbers in them.
    std::ranges::stable_sort(found, [](const auto& a, const auto& b) {
      return a.second.name.ComparePrefix(b.second.name, tString::kMaxLength, false) < 0;
    });
    ids.clear();
    sight.rows.clear();
    for (auto& [id, row] : found) {
      ids.push_back(id);
      sight.rows.push_back(std::move(row));
    }
  }

  tNameList Names() const {
    return {static_cast<int>(ids.size()), [this](int row) { return sight.rows[row].name; }};
  }

  /** False when that is the row from before. */
  bool Select(int row, int top) {
    const int count = static_cast<int>(ids.size());
    row = std::clamp(row, 0, count - 1);
    sight.top = std::clamp(std::clamp(top, row - height + 1, row), 0, std::max(count - height, 0));
    return std::exchange(sight.selected, row) != row;
  }

  tWindow& screen;
  const tCategoryChoice choice;
  std::vector<int> ids;
  int height = 1;
};

}  // namespace

std::unique_ptr<tNameSource> MakeWaypointNames(tWindow& screen, const tFindRequest& request) {
  return std::make_unique<tWaypointNames>(screen, request.choice);
}
