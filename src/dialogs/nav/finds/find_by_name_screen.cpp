#include "dialogs/nav/finds/find_by_name_screen.h"

#include "core/text/translate.h"
#include "dialogs/nav/finds/category_names.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/name_entry.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window_names.h"

namespace {

enum { kEntry, kList, kTitle };
using enum tControlKind;
// clang-format off
constexpr tControlTemplate kControls[] = {
    {ColumnList, kList, {16, 112, 608, 352}, "Find In List",
     "Find the name in the list and press ENT."},
    {NameEntry, kEntry, {16, 32, 608, 57}, "Find By Name",
     "Find the name by selecting one letter at a time. Press enter to choose a name from the list."},
    {Title, kTitle, {}, "Find By Name"},
};
// clang-format on

constexpr int kLongestName = 100;
constexpr int kIconWidth = 30, kListWidth = 580;

/** The entry is always being edited while it has the focus, and the list has no rows of its own: both
 *  show where the source stands. */
class tFindByNameScreen : public tWindow {
 public:
  tFindByNameScreen(const tRef<tWindow>& parent, const tFindRequest& request)
      : tWindow(parent, kFindByNameDialog, tSize{640, 480}), request(request) {
    events = {kUserDataEvent, kMapContentEvent, kNameSearchEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    using enum tFindRequest::tSource;
    if (request.source == MapObjects) {
      source = std::make_unique<tCategoryNames>(*this, request);
      searched = static_cast<tCategoryNames*>(source.get());
      List().ShowScrollBar(false);  // nobody knows how many there are
    } else {
      source =
          (request.source == UserWaypoints ? MakeWaypointNames : MakeIndexNames)(*this, request);
    }
    AddColumns(request.source == UserWaypoints || searched);
    Entry().SetFormat(kLongestName);
    Edit(kEntry);
  }

  void OnDataChanged() override {
    if (!IsClosing()) Update(source->Fill(List().VisibleRows()));
  }

  void OnTimer(int event) override {
    if (event != kNameSearchEvent) return OnDataChanged();
    if (searched && !IsClosing()) Update(searched->TakeAnswer());
  }

  void OnHide() override {
    if (searched) searched->End();
  }

  void OnUp(bool pressed) override { OnUpOrDown(true, pressed); }
  void OnDown(bool pressed) override { OnUpOrDown(false, pressed); }

  void OnLeft(bool pressed) override {
    if (!pressed || IsClosing()) return;
    if (Focus() == kList) return ShowOrBeep(source->Move(-List().VisibleRows()));
    if (Entry().GetCursor() == 0) source->Rewind();
    Entry().SetCursor(Entry().GetCursor() - 1);
    ShowSource();
  }

  void OnRight(bool pressed) override {
    if (!pressed || IsClosing()) return;
    if (Focus() == kList) return ShowOrBeep(source->Move(List().VisibleRows()));
    const int next = Entry().GetCursor() + 1;
    const bool goesOn = searched || next < Name().Length() || source->Spin(true, next);
    if (goesOn) Entry().SetCursor(next);
    ShowOrBeep(goesOn);
  }

  void OnEnt(bool pressed) override {
    if (pressed || IsClosing()) return;
    if (Rows().empty()) return Beep();
    if (Focus() == kList) return source->Choose();
    SetFocus(kList);
    RequestRedraw();
  }

  void OnExit(bool pressed) override {
    if (pressed) return;
    if (Focus() == kEntry) return Close();
    Edit(kEntry);
    RequestRedraw();
  }

 private:
  tNameEntry& Entry() const { return Control<tNameEntry>(kEntry); }
  tColumnList& List() const { return Control<tColumnList>(kList); }
  const std::vector<tNameSource::tRow>& Rows() const { return source->Sight().rows; }

  tString Name() const {
    return searched ? searched->Text() : Rows()[source->Sight().selected].name;
  }

  void AddColumns(bool hasHeader) {
    const auto rowAt = [this](int row) {
      return row < std::ssize(Rows()) ? Rows()[row] : tNameSource::tRow{.text = Tr("Working...")};
    };
    // Airfields and beacons share their names, and differ in their symbols.
    const bool hasIcons = request.group.name == "Aviation";
    if (hasIcons) {
      List().AddColumn({.to = kIconWidth - 1,
                        .isIcon = true,
                        .icon = [rowAt](int row) { return rowAt(row).symbol; },
                        .iconSet = [rowAt](int row) { return rowAt(row).iconSet; }});
    }
    List().AddColumn({.from = hasIcons ? kIconWidth : 0,
                      .to = kListWidth,
                      .title = hasHeader ? Tr("Name") : tString(),
                      .text = [rowAt](int row) { return rowAt(row).text; }});
  }

  void OnUpOrDown(bool up, bool pressed) {
    if (!pressed || IsClosing()) return;
    if (Focus() == kList) return ShowOrBeep(source->Move(up ? -1 : 1));
    if (!searched) return ShowOrBeep(source->Spin(up, Entry().GetCursor()));
    Entry().OnKey(up ? tKey::Up : tKey::Down, true);
    searched->Search(Entry().GetText());
    RequestRedraw();
  }

  void Update(bool hasNames) {
    if (hasNames) return ShowSource();
    List().SetRowCount(0);
    Close();
  }

  void ShowOrBeep(bool hasMoved) { hasMoved ? ShowSource() : BeepOnce(); }

  void ShowSource() {
    const tNameSource::tSight& sight = source->Sight();
    List().SetRowCount(std::max(static_cast<int>(sight.rows.size()), 1));
    List().SetScrollRange(sight.first, sight.all);
    List().SetSelection(sight.selected);
    List().SetTopRow(sight.top);
    const tString name = Name();
    Entry().SetText(name);
    // The name may have gone, and a shorter one taken its place.
    if (!searched) Entry().SetCursor(std::min(Entry().GetCursor(), name.Length() - 1));
    RequestRedraw();
  }

  const tFindRequest request;
  std::unique_ptr<tNameSource> source;
  /** The source, when it is one that is searched. */
  tCategoryNames* searched = nullptr;
};

}  // namespace

void OpenFindByName(tWindow& parent, const tFindRequest& request) {
  OpenPopup<tFindByNameScreen>(tRef<tWindow>(&parent), request);
}
