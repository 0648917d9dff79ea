#include "ui/toolkit/row_list.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "ui/toolkit/control_look.h"

namespace {
constexpr int kLabelLine = 22;
constexpr int kEdge = 2;
}  // namespace

tSize tRowList::LabelRoom() const { return {place.Width(), kLabelLine - 4}; }

tRect tRowList::Rows() const {
  tRect rows = place.Shrunk(kEdge);
  if (!GetLabel().IsEmpty()) rows.top += kLabelLine;
  rows.top += HeaderHeight();
  if (hasScrollBar && (rangeAll > 0 || RowCount() > rows.Height() / rowHeight)) {
    rows.right -= kScrollBarWidth;
  }
  return rows;
}

int tRowList::RowCount() const { return (count + itemsPerRow - 1) / itemsPerRow; }
int tRowList::VisibleRows() const { return std::max(Rows().Height() / rowHeight, 1); }

void tRowList::SetRowHeight(int pixels) {
  rowHeight = std::max(pixels, 1);
  SetTopRow(top);
}

void tRowList::SetItemsPerRow(int n) {
  itemsPerRow = std::max(n, 1);
  SetTopRow(top);
}

void tRowList::SetCount(int items) {
  count = std::max(items, 0);
  if (selected >= count) selected = count - 1;
  if (selected < 0 && count > 0) selected = 0;
  SetTopRow(top);
}

void tRowList::SetTopRow(int row) {
  top = std::clamp(row, 0, std::max(RowCount() - VisibleRows(), 0));
}

void tRowList::SetSelection(int item, bool centred) {
  selected = item >= 0 && item < count ? item : -1;
  if (selected < 0) return;
  if (centred) {
    SetTopRow(selected / itemsPerRow - VisibleRows() / 2);
  } else {
    KeepInSight();
  }
}

void tRowList::SetScrollRange(int first, int all) {
  rangeFirst = first;
  rangeAll = all;
}

void tRowList::KeepInSight() {
  const int row = std::max(selected, 0) / itemsPerRow;
  if (row < top) SetTopRow(row);
  if (row >= top + VisibleRows()) SetTopRow(row - VisibleRows() + 1);
}

void tRowList::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  tRect frame = place;
  if (!GetLabel().IsEmpty()) {
    DrawLabel(canvas, place.left, place.top, kTextRowTop | kTextOutlined);
    frame.top += kLabelLine;
  }
  DrawWell(canvas, frame, focus, IsEnabled());
  const tRect clip = canvas.ClipRect();
  const tRect rows = Rows();
  if (HeaderHeight() > 0) {
    tRect header = rows;
    header.top -= HeaderHeight();
    header.bottom = rows.top - 1;
    canvas.SetClipRect(header.And(clip));
    DrawHeader(canvas, header);
  }
  tRect bar = frame.Shrunk(kEdge);
  bar.left = rows.right + 1;
  if (!bar.IsEmpty()) {
    canvas.SetClipRect(bar.And(clip));
    DrawScrollBar(canvas, bar, rangeFirst + top, VisibleRows(),
                  rangeAll > 0 ? rangeAll : RowCount());
  }

  canvas.SetClipRect(rows.And(clip));
  const int itemWidth = itemsPerRow > 1 ? GridWidth() / itemsPerRow : rows.Width();
  const int first = top * itemsPerRow;
  const int last = std::min(count, first + VisibleRows() * itemsPerRow);
  for (int item = first; item < last; ++item) {
    KernelSafePoint();
    const int column = item % itemsPerRow;
    const tRect at = tRect::At(
        {rows.left + column * itemWidth, rows.top + (item / itemsPerRow - top) * rowHeight},
        {itemWidth, rowHeight});
    tFocus state = tFocus::None;
    if (item == selected && IsEnabled()) {
      state = editing && focus == tFocus::Front ? tFocus::Front : tFocus::Behind;
    }
    DrawRowGround(canvas, at, state);
    DrawItem(canvas, item, at, TextFlagsOf(state, IsEnabled() && IsItemEnabled(item)));
  }
  canvas.SetClipRect(clip);
}

tAnswer tRowList::OnKey(tKey key, bool pressed) {
  if (key == tKey::Ent) {
    if (pressed) return tAnswer::Taken;
    if (!editing) {
      if (!IsEnterable()) return tAnswer::Refused;
      BeginEdit();
      return tAnswer::Taken;
    }
    if (!choosable) {
      EndEdit();
      return tAnswer::Changed;
    }
    return selected >= 0 && IsItemEnabled(selected) ? tAnswer::Chosen : tAnswer::Refused;
  }
  if (!editing || key == tKey::Exit || count == 0) return tAnswer::NotMine;
  const bool sideways = key == tKey::Left || key == tKey::Right;
  if (sideways && itemsPerRow == 1 && !scrollsSideways) return tAnswer::NotMine;
  if (!pressed) return tAnswer::Taken;

  const int direction = key == tKey::Up || key == tKey::Left ? -1 : 1;
  int to = selected + direction * itemsPerRow;
  if (sideways && itemsPerRow > 1) {
    to = selected + direction;
  } else if (sideways) {
    if (ScrollSideways(direction)) return tAnswer::Taken;
    // The last page is a full one, and both ends can be reached.
    to = std::clamp(selected + direction * VisibleRows(), 0, count - 1);
    SetTopRow(top + direction * VisibleRows());
    if (to == selected) return tAnswer::Refused;
  }
  if (to < 0 || to >= count) return sideways ? tAnswer::Refused : tAnswer::NotMine;
  SetSelection(to);
  return tAnswer::Changed;
}
