#include "instruments/screens/overlay_list.h"

#include "core/text/translate.h"
#include "instruments/overlays/overlay_editor.h"
#include "instruments/overlays/overlay_sources.h"
#include "instruments/screens/data_information.h"
#include "instruments/screens/data_viewer.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_factory.h"

namespace {

enum { kList, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::ColumnList, kList, {12, 29, 383, 379}},
    {tControlKind::Title, kTitle, {}, "Overlay Data Shown"},
};
enum { kNameColumn, kSizeColumn };

class tOverlayListScreen : public tWindow {
 public:
  explicit tOverlayListScreen(const tWindowOrder& order) : tWindow(order, tSize{408, 420}) {}

  void BuildControls() override {
    Shell().CloseAllMenus();
    CreateControls(kControls);
    List().AddColumn({.from = 0, .to = 249, .title = Tr("Data Type")});
    List().AddColumn({.from = 250, .to = 355, .title = Tr("Size")});
    List().EnableHorizontalScroll(false);
    List().SetChoosable(true);
  }

  void OnDataChanged() override {
    const int selected = List().Selection(), rowsBefore = List().Count();
    List().ClearRows();
    for (const tOverlay& box : editor.Overlays()) {
      List().AddCell(kNameColumn, GetDataDisplayName(GetDataValue(FollowPosition(box.source))));
      List().AddCell(kSizeColumn, Tr(MeasuresOf(box.size).name));
    }
    List().AddCell(kNameColumn, Tr("(Press ENT to add...)"));
    // Who has just added boxes finds the first of them selected; a removal moves one row up.
    const int removed = std::max(rowsBefore - List().Count(), 0);
    List().SetSelection(std::clamp(selected - removed, 0, List().Count() - 1));
  }

  void OnLeft(bool pressed) override { StepSize(-1, pressed); }
  void OnRight(bool pressed) override { StepSize(1, pressed); }

  void OnItemChosen(int) override {
    const tRef<tWindow> self(this);
    const int row = List().Selection();
    editor.At(row) ? OpenDataInformation(self, editor, row) : OpenDataViewer(self, editor);
  }

  /** However it has left the screen. */
  void OnHide() override { editor.Finish(); }

 private:
  tColumnList& List() const { return Control<tColumnList>(kList); }

  void StepSize(int by, bool pressed) {
    if (!pressed) return;
    auto box = editor.At(List().Selection());
    const int size = box ? static_cast<int>(box->size) + by : -1;
    if (size < 0 || size > static_cast<int>(tOverlaySize::Enormous)) return BeepOnce();
    box->size = static_cast<tOverlaySize>(size);
    editor.Store(List().Selection(), *box);
    OnDataChanged();
  }

  tOverlayEditor editor;
};

}  // namespace

void AddOverlayList() { AddWindow<tOverlayListScreen>(kOverlayDataDialog); }
