#include "ui/toolkit/list_box.h"

#include <algorithm>

#include "graphics/graphics.h"
#include "ui/toolkit/fitted_text.h"

void tListBox::Clear() {
  items.clear();
  SetCount(0);
}

int tListBox::AddItem(const tString& text, int tag, bool sorted, bool enabled) {
  auto at = items.end();
  if (sorted) {
    at = std::upper_bound(items.begin(), items.end(), text, [](const tString& a, const tItem& b) {
      return a.CompareNatural(b.text) < 0;
    });
  }
  const int index = static_cast<int>(at - items.begin());
  items.insert(at, {text, tag, enabled});
  SetCount(static_cast<int>(items.size()));
  return index;
}

tString tListBox::GetItemText(int index) const {
  return index >= 0 && index < Count() ? items[index].text : tString();
}

void tListBox::SetItemText(int index, const tString& text) {
  if (index >= 0 && index < Count()) {
    items[index].text = text;
  } else {
    AddItem(text);
  }
}

int tListBox::GetItemTag(int index) const {
  return index >= 0 && index < Count() ? items[index].tag : 0;
}

bool tListBox::IsItemEnabled(int index) const {
  return index >= 0 && index < Count() && items[index].enabled;
}

void tListBox::ShowIcons(int width, int height) {
  cellWidth = std::max(width, 1);
  SetRowHeight(height);
  OnResize();
}

void tListBox::OnResize() {
  if (cellWidth > 0) SetItemsPerRow(GridWidth() / cellWidth);
  tRowList::OnResize();
}

void tListBox::DrawItem(tCanvas& canvas, int item, const tRect& at, int textFlags) {
  const tItem& shown = items[item];
  if (cellWidth > 0) {
    const tSize size = tGraphics::GetIconSize(0, shown.tag);
    canvas.DrawIcon((at.left + at.right - size.width) / 2 + 1,
                    (at.top + at.bottom - size.height) / 2 + 1, shown.tag);
    return;
  }
  constexpr int kMargin = 6;
  const tFittedText text = FitLine(shown.text, Font(), at.Width() - 2 * kMargin);
  canvas.SelectFont(text.font);
  canvas.DrawText(at.left + kMargin, (at.top + at.bottom) / 2 + 1, text.text,
                  kTextCapMiddle | textFlags);
}
