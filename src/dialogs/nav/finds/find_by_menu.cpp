#include "dialogs/nav/finds/find_by_menu.h"

#include "dialogs/nav/finds/find_by_name_screen.h"
#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/finds/user_waypoints.h"
#include "dialogs/nav/map_dialogs.h"
#include "ui/toolkit/window_factory.h"

namespace {

enum { kByName, kByNearest, kTitle };
using enum tControlKind;
// clang-format off
constexpr tControlTemplate kControls[] = {
    {PushButton, kByName, {24, 40, 177, 33}, "Name", "Find waypoints by name."},
    {PushButton, kByNearest, {24, 88, 177, 33}, "Nearest",
     "Find the waypoints nearest to your current position.  If the map cursor is active, find "
     "waypoints nearest to the cursor position."},
    {Title, kTitle, {}, "Find By"},
};
// clang-format on

/** From a menu it is about the user's waypoints. */
class tFindByMenu : public tWindow {
 public:
  explicit tFindByMenu(const tWindowOrder& order)
      : tWindow(order, tSize{225, 145}), request(SubjectOf<tNearestRequest>(order)) {}

  void BuildControls() override { CreateControls(kControls); }

  void OnDataChanged() override {
    if (!request.group && !IsClosing() && !CheckUserWaypoints(*this)) Close();
  }

  void OnControlActivated(int id) override {
    using enum tFindRequest::tSource;
    Close();
    if (Parent()) Parent()->Close();
    if (id == kByNearest) return OpenFindByNearest(*this, request);
    OpenFindByName(*this, {.source = request.group ? MapObjects : UserWaypoints,
                           .choice = request.choice,
                           .group = request.group.value_or(tSearchGroup())});
  }

 private:
  const tNearestRequest request;
};

}  // namespace

void OpenFindBy(tWindow& parent, const std::optional<tSearchGroup>& group,
                const tCategoryChoice& choice) {
  OpenDialog(parent, kFindByDialog, tNearestRequest{.group = group, .choice = choice});
}

void AddFindByMenu() { AddWindow<tFindByMenu>(kFindByDialog); }
