#include "dialogs/nav/finds/category_lists.h"

#include <algorithm>
#include <atomic>

#include "core/text/translate.h"
#include "dialogs/nav/finds/place_texts.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/control_look.h"
#include "ui/toolkit/notices.h"
#include "userdata/data_storage_proxy.h"

namespace {

struct tListPlace {
  int selected = 0, top = 0;
};
/** Where the categories stood, for each tCategoryUse. */
std::atomic<tListPlace> gLastPlaces[2];

constexpr int kMargin = 4, kMarkWidth = 31, kListWidth = 273;

/** The tag of a row says whether the mark before it is ticked. */
class tCheckedList : public tColumnList {
 public:
  using tColumnList::tColumnList;

 protected:
  void DrawItem(tCanvas& canvas, int row, const tRect& at, int textFlags) override {
    constexpr int kSide = 17;
    tColumnList::DrawItem(canvas, row, at, textFlags);
    const tScreenPoint corner{at.left + 2 * kMargin, (at.top + at.bottom) / 2 - kSide / 2};
    DrawCheckMark(canvas, tRect::At(corner, {kSide, kSide}), GetTag(0, row) != 0,
                  IsItemEnabled(row));
  }
};

}  // namespace

tCategoryLists::tCategoryLists(const tWindowOrder& order, tCategoryUse use)
    : tWindow(order, tSize{640, 480}), use(use) {}

tColumnList& tCategoryLists::List(int id) const { return Control<tColumnList>(id); }

void tCategoryLists::BuildControls() {
  const bool hasMarks = use == tCategoryUse::Drawing;
  const auto add = [&](int id, int left, const char* label) {
    const tRect at = tRect::At({Place().left + left, Place().top + 32}, {301, 433});
    AddControl(hasMarks ? tRef<tControl>(MakeRef<tCheckedList>(at))
                        : tRef<tControl>(MakeRef<tColumnList>(at)),
               id);
    List(id).SetLabel(Tr(label));
    List(id).EnableHorizontalScroll(false);
    List(id).AddColumn({.from = kMargin + (hasMarks ? kMarkWidth : 0), .to = kListWidth});
  };
  add(kParts, 324, "Subcategory");
  add(kCategories, 16, "Category");
}

void tCategoryLists::Open() {
  SetFocus(kCategories);
  if (tDataStorageProxy()->GetLayerGroupCount() > 0) return;
  Close();
  ShowError(*this, Tr("No map categories found."));
}

void tCategoryLists::OnDataChanged() {
  tColumnList& list = List(kCategories);
  const tListPlace place = categories.empty() ? gLastPlaces[static_cast<int>(use)].load()
                                              : tListPlace{list.Selection(), list.TopRow()};
  categories = OwnCategories();
  for (const tMapLayer& group : ListedGroups(use)) categories.push_back(CategoryOf(group));
  list.ClearRows();
  for (const tCategory& category : categories) AddRow(kCategories, category);
  list.SetTopRow(place.top);
  list.SetSelection(std::min(place.selected, list.Count() - 1));

  tColumnList& parts = List(kParts);
  const tListPlace part{parts.Selection(), parts.TopRow()};
  ShowParts();
  parts.SetTopRow(part.top);
  parts.SetSelection(std::min(std::max(part.selected, 0), parts.Count() - 1));
  if (parts.Count() == 0) SetFocus(kCategories);
}

tCategoryLists::tCategory tCategoryLists::CategoryOf(const tMapLayer& group) {
  tCategory category{
      {CategoryText(group.name), [this, group] { OnMapCategory(group, nullptr); }, group.visible}};
  for (const tMapLayer& layer : ListedLayers(group.name, use)) {
    category.parts.push_back({CategoryText(layer.name),
                              [this, group, layer] { OnMapCategory(group, &layer); }, layer.visible,
                              !group.visible});
  }
  return category;
}

void tCategoryLists::AddRow(int list, const tRow& row) {
  List(list).AddCell(0, row.text, !row.isGreyed, row.isDrawn);
}

void tCategoryLists::ShowParts() {
  List(kParts).ClearRows();
  for (const tRow& part : categories[List(kCategories).Selection()].parts) AddRow(kParts, part);
}

void tCategoryLists::OnControlChanged(int id) {
  if (id == kCategories) ShowParts();
}

void tCategoryLists::OnEnt(bool pressed) {
  if (pressed) return;
  const tCategory& category = categories[List(kCategories).Selection()];
  // A copy, since the act may list the rows anew.
  const auto act = Focus() == kParts || !category.act ? category.parts[List(kParts).Selection()].act
                                                      : category.act;
  act();
}

void tCategoryLists::OnExit(bool pressed) {
  if (!pressed) Close();
}

void tCategoryLists::OnHide() {
  const tColumnList& list = List(kCategories);
  gLastPlaces[static_cast<int>(use)] = {std::max(list.Selection(), 0), list.TopRow()};
}
