#include "ui/toolkit/drop_down_list.h"

#include <algorithm>

#include "ui/toolkit/control_look.h"
#include "ui/toolkit/fitted_text.h"

namespace {
constexpr int kArrowRoom = 20;
constexpr int kRowHeight = 22;
constexpr int kMargin = 6;
constexpr int kEdge = 2;
}  // namespace

void tDropDownList::Clear() {
  items.clear();
  selected = -1;
}

void tDropDownList::BeginEdit() {
  before = selected;
  tField::BeginEdit();
}

void tDropDownList::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  DrawField(canvas, focus);
  DrawValue(canvas, GetSelectedText(), kArrowRoom);
  const tRect box = Box();
  DrawArrowHead(canvas, {box.right - kArrowRoom / 2 - 2, (box.top + box.bottom) / 2}, 180, 5,
                IsEnabled() ? kColourText : kColourGreyedText);
  if (editing) DrawDropped(canvas);
}

void tDropDownList::DrawDropped(tCanvas& canvas) const {
  const tRect box = Box();
  const tSize surface = canvas.GetSize();
  const int below = (surface.height - 1 - box.bottom - 2 * kEdge) / kRowHeight;
  const int above = (box.top - 2 * kEdge) / kRowHeight;
  const int rows = std::min(GetCount(), std::max({above, below, 1}));
  const bool up = rows > below;
  const int height = rows * kRowHeight + 2 * kEdge;
  tRect frame = box;
  frame.top = up ? box.top - height : box.bottom + 1;
  frame.bottom = frame.top + height - 1;

  // The list may reach out of its window: the whole screen is drawn anew when it closes.
  const tRect clip = canvas.ClipRect();
  canvas.SetClipRect(frame);
  DrawWell(canvas, frame, tFocus::Front, true);
  tRect inner = frame.Shrunk(kEdge);
  const int first = std::clamp(selected - rows / 2, 0, GetCount() - rows);
  if (rows < GetCount()) {
    inner.right -= kArrowRoom;
    DrawScrollBar(canvas, {inner.right + 1, inner.top, frame.right - kEdge, inner.bottom}, first,
                  rows, GetCount());
  }
  for (int i = 0; i < rows; ++i) {
    const tRect row =
        tRect::At({inner.left, inner.top + i * kRowHeight}, {inner.Width(), kRowHeight});
    const tFocus state = first + i == selected ? tFocus::Front : tFocus::None;
    DrawRowGround(canvas, row, state);
    const tFittedText text = FitLine(items[first + i], Font(), row.Width() - 2 * kMargin);
    canvas.SelectFont(text.font);
    canvas.DrawText(row.left + kMargin - kEdge, (row.top + row.bottom) / 2 + 1, text.text,
                    kTextCapMiddle | TextFlagsOf(state, true));
  }
  canvas.SetClipRect(clip);
}

tAnswer tDropDownList::OnKey(tKey key, bool pressed) {
  if (key == tKey::Ent) {
    if (pressed) return tAnswer::Taken;
    if (editing) {
      EndEdit();
      return tAnswer::Changed;
    }
    if (items.empty()) return tAnswer::Refused;
    BeginEdit();
    return tAnswer::Taken;
  }
  if (!editing) return tAnswer::NotMine;
  if (key == tKey::Exit) {
    if (pressed) return tAnswer::Taken;
    SetSelection(before);
    EndEdit();
    return tAnswer::Changed;
  }
  if (!pressed) return tAnswer::Taken;
  if (key == tKey::Left || key == tKey::Right) return tAnswer::Refused;
  const int to = selected + (key == tKey::Up ? -1 : 1);
  if (to < 0 || to >= GetCount()) return tAnswer::Refused;
  selected = to;
  return tAnswer::Changed;
}
