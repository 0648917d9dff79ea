#include "instruments/screens/data_viewer.h"

#include "core/text/translate.h"
#include "instruments/overlays/overlay_editor.h"
#include "instruments/overlays/overlay_slots.h"
#include "instruments/screens/data_tree.h"
#include "nav/present.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/toolkit/item_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

enum { kList, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::ItemList, kList, {8, 28, 465, 445}, "", "Select the data you want shown."},
    {tControlKind::Title, kTitle, {}, "Data Viewer"},
};
constexpr tSize kSize{480, 480};

/** The tree. It keeps its shape and its selection while devices come and go. */
class tDataViewerWindow : public tWindow {
 public:
  using tWindow::tWindow;

  void BuildControls() override {
    CreateControls(kControls);
    events = {kBusDataEvent};
    List().SetItemFont(13);
    List().SetCheckMode(tItemList::tCheckMode::Several);
    List().SetMaxChecked(std::numeric_limits<int>::max());  // OnReadingChosen decides
  }

  void OnDataChanged() override { Fill(); }
  void OnTimer(int) override { Fill(); }

  void OnItemChosen(int) override {
    const int row = List().GetSelected();
    if (row < 0 || rows[row].IsBranch()) return;
    OnReadingChosen(rows[row].source);
    Fill();
  }

  void OnLeft(bool pressed) override { Unfold(false, pressed); }
  void OnRight(bool pressed) override { Unfold(true, pressed); }

 protected:
  virtual tDataChoice::tPurpose Purpose() const = 0;
  virtual bool IsInUse(const tDeviceDataIdent& item) const = 0;
  virtual void OnReadingChosen(const tDeviceDataIdent& item) = 0;

 private:
  tItemList& List() const { return Control<tItemList>(kList); }

  void Unfold(bool on, bool pressed) {
    if (!pressed) return;
    const int row = List().GetSelected();
    if (!List().IsBranch(row) || List().IsExpanded(row) == on) return BeepOnce();
    List().Activate(row);
    RequestRedraw();
  }

  std::optional<int> RowOf(const tDataRow& wanted, const std::vector<tDataRow>& listing) const {
    const auto row = std::ranges::find_if(listing, [&](auto& row) { return row.IsSame(wanted); });
    if (row == listing.end()) return std::nullopt;
    return static_cast<int>(row - listing.begin());
  }

  void Fill() {
    const tDataStorageProxy store;
    const int mode = store->GetCurrentMode();
    const tDataChoice choice{Purpose(), mode, store->GetModeCurrentGroup(mode),
                             PresentNow().isTimeSet};
    const std::vector<tDataRow> before = std::exchange(rows, ListDataTree(choice));

    std::vector<tItemList::tItem> items;
    for (const tDataRow& row : rows) {
      const auto was = RowOf(row, before);
      items.push_back({.text = row.name,
                       .parent = row.parent,
                       .isBranch = row.IsBranch(),
                       .checked = !row.IsBranch() && IsInUse(row.source),
                       .expanded = was && List().IsExpanded(*was)});
    }
    int selected = List().GetSelected();
    if (selected >= 0) {
      selected = RowOf(before[selected], rows).value_or(selected);
    } else if (Purpose() == tDataChoice::DataPage) {
      selected = RevealChecked(items);
    }

    const int top = List().TopRow();
    List().Clear();
    for (const tItemList::tItem& item : items) List().AddItem(item);
    List().SetTopRow(top);
    List().Select(std::max(std::min(selected, static_cast<int>(rows.size()) - 1), 0));
  }

  static int RevealChecked(std::vector<tItemList::tItem>& items) {
    const auto checked = std::ranges::find(items, true, &tItemList::tItem::checked);
    if (checked == items.end()) return 0;
    for (auto row = checked->parent; row; row = items[*row].parent) items[*row].expanded = true;
    return static_cast<int>(checked - items.begin());
  }

  std::vector<tDataRow> rows;
};

class tBoxChoice : public tDataViewerWindow {
 public:
  tBoxChoice(const tRef<tWindow>& opener, const tOverlayEditor& editor)
      : tDataViewerWindow(opener, kBoxChoiceDialog, kSize), editor(editor) {}

 private:
  tDataChoice::tPurpose Purpose() const override { return tDataChoice::DataBox; }

  bool IsInUse(const tDeviceDataIdent& item) const override {
    return std::ranges::any_of(editor.Overlays(),
                               [&](auto& box) { return IsSameItem(box.source, item); });
  }

  void OnReadingChosen(const tDeviceDataIdent& item) override {
    if (IsInUse(item)) {
      editor.Remove(item);
    } else if (std::ssize(editor.Overlays()) < OverlayLimit(editor.Slot().value_or(0))) {
      tOverlay box(item, tOverlaySize::Small, tOverlay::kShowCaption);
      box.source.data.dataflags &= ~tDataIdent::kAutomatic;  // he has chosen this very source
      editor.Add(box);
    } else {
      ShowWarning(*this, Tr("Overlay Limit Exceeded"), Tr("Overlay Limit"));
      Beep();
    }
    Parent()->Refresh();
  }

  tOverlayEditor editor;
};

class tPanelChoice : public tDataViewerWindow {
 public:
  explicit tPanelChoice(const tWindowOrder& order)
      : tDataViewerWindow(order, kSize),
        shown(ShownGroup()),
        index(store->GetGroupCurrentWindow(shown.mode, shown.group)),
        panel(store->GetGroupWindow(shown.mode, shown.group, index)) {
    if (panel) chosen = panel->item;
  }

  void TakeEntries() override {
    if (!panel) return;
    if (hasChosen) ReplacePanel();
    const tGroupManagerProxy shell;
    shell.SelectModeGroup(shown.mode, shown.group);
    // With one panel there is nothing to pick, and the picking would open this window again.
    if (shown.configurablePages > 1) shell.BeginWindowSelectionAt(panel->position);
  }

 private:
  tDataChoice::tPurpose Purpose() const override { return tDataChoice::DataPage; }
  bool IsInUse(const tDeviceDataIdent& item) const override { return IsSameItem(chosen, item); }

  void OnReadingChosen(const tDeviceDataIdent& item) override {
    chosen = item;
    hasChosen = true;
  }

  void ReplacePanel() {
    tGroupWindow replacement = *panel;
    replacement.key = chosen.data.datatype == kCdiData ? kCdiPage : kDataPanelPage;
    replacement.item = chosen;
    if (store->AddGroupWindow(shown.mode, shown.group, replacement) != kStored) return;
    store->DeleteGroupWindow(shown.mode, shown.group, index);
    store->SaveGroup(shown.mode, shown.group);
  }

  const tDataStorageProxy store{};
  const tShownGroup shown;
  const int index;
  const std::optional<tGroupWindow> panel;
  tDeviceDataIdent chosen;
  bool hasChosen = false;
};

}  // namespace

void OpenDataViewer(const tRef<tWindow>& opener, const tOverlayEditor& editor) {
  OpenPopup<tBoxChoice>(opener, editor);
}

void AddDataPanelChoice() { AddWindow<tPanelChoice>(kDataViewerDialog); }
