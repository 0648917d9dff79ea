#include "core/text/translate.h"
#include "dialogs/nav/common/new_waypoint.h"
#include "dialogs/nav/finds/category_lists.h"
#include "dialogs/nav/finds/find_by_menu.h"
#include "dialogs/nav/finds/finds.h"
#include "dialogs/nav/finds/user_waypoints.h"
#include "graphics/callout.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/window_factory.h"

namespace {

/** "Find...": where every find of a waypoint or a place begins. Unless a screen has asked for a
 *  place, the WPT key has opened it, and a second press saves the boat's position. */
class tCategoryPicker : public tCategoryLists {
 public:
  explicit tCategoryPicker(const tWindowOrder& order)
      : tCategoryLists(order, tCategoryUse::Finding) {
    const auto* asked = std::any_cast<tPickerRequest>(&order.subject);
    if (asked) request = *asked;
    showsHint = savesQuickly = !asked;
  }

  void BuildControls() override {
    tCategoryLists::BuildControls();
    SetTitle(Tr("Find..."));
    ShowHelps();
  }

  void OnControlChanged(int id) override {
    tCategoryLists::OnControlChanged(id);
    ShowHelps();
  }

  void HandleKey(int code) override {
    if (code >= kUpKey && code <= kEntKey && code % 2 != 0) showsHint = false;
    tWindow::HandleKey(code);
  }

  void OnWpt(bool pressed) override {
    if (!savesQuickly) return tWindow::OnWpt(pressed);
    if (pressed) return;
    Close();
    QuickSaveWaypoint(*this);
  }

  void Draw() override {
    tWindow::Draw();
    if (ShowsHelp()) showsHint = false;
    if (!showsHint) return;
    DrawTextCallout(tRef<tCanvas>(&Canvas()),
                    Tr("Press the WPT key again to quickly save a waypoint."),
                    {Place().left, Place().bottom, Place().left, Place().bottom});
  }

 private:
  /** "New" is the only part in which ENT does not search, from either list. */
  void ShowHelps() {
    const bool isNew = Control<tColumnList>(kCategories).Selection() == 0 &&
                       Control<tColumnList>(kParts).Selection() == 1;
    const auto show = [&](int list, const char* search) {
      SetHelp(list, Tr(isNew ? "Create the new waypoint." : search));
    };
    show(kCategories, "Press ENT to search for waypoints in this category.");
    show(kParts, "Press ENT to search for waypoints in this subcategory.");
  }

  std::vector<tCategory> OwnCategories() override {
    const tRow saved{
        .text = Tr("Saved"), .act = [this] { FindSaved(); }, .isGreyed = !HasUserWaypoints()};
    const tRow fresh{.text = Tr("New"), .act = [this] { MakeNew(); }};
    return {{{Tr("My Waypoints")}, {saved, fresh}}};
  }

  void FindSaved() {
    if (CheckUserWaypoints(*this)) OpenFindBy(*this, std::nullopt, request.choice);
  }

  void MakeNew() {
    if (!kDemoModeSetting.Load().on) return OpenNewWaypoint(*this, request);
    ShowError(*this, Tr("Cannot create waypoints in Demo Mode.") + "\n\n" +
                         Tr("To exit Demo Mode, connect a transducer or GPS module to the unit."));
  }

  void OnMapCategory(const tMapLayer& group, const tMapLayer* layer) override {
    OpenFindBy(*this, tSearchGroup{group.name, layer ? layer->name : tString(), layer != nullptr},
               request.choice);
  }

  tPickerRequest request;
  bool savesQuickly, showsHint;
};

}  // namespace

void AddCategoryPicker() { AddWindow<tCategoryPicker>(kFindCategoryDialog); }
