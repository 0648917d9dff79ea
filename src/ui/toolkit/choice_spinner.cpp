#include "ui/toolkit/choice_spinner.h"

#include "ui/toolkit/control_look.h"
#include "ui/toolkit/fitted_text.h"

namespace {
constexpr int kArrowRoom = 22;
}

void tChoiceSpinner::Clear() {
  items.clear();
  selected = -1;
}

void tChoiceSpinner::AddItem(const tString& text, int tag) {
  items.push_back({text, tag});
  if (selected < 0) selected = 0;
}

void tChoiceSpinner::SetSelection(int index) {
  selected = index >= 0 && index < GetCount() ? index : -1;
}

int tChoiceSpinner::GetTag() const { return selected < 0 ? 0 : items[selected].tag; }

tString tChoiceSpinner::GetSelectedText() const {
  return selected < 0 ? tString() : items[selected].text;
}

bool tChoiceSpinner::Step(int by) {
  if (GetCount() < 2) return false;
  selected = (selected + by + GetCount()) % GetCount();
  return true;
}

void tChoiceSpinner::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  DrawField(canvas, focus);
  const tRect box = Box();
  const int middle = (box.top + box.bottom) / 2;
  const int colour = IsEnabled() && GetCount() > 1 ? kColourText : kColourSeparator;
  DrawArrowHead(canvas, {box.left + kArrowRoom / 2, middle}, 270, 5, colour);
  DrawArrowHead(canvas, {box.right - kArrowRoom / 2, middle}, 90, 5, colour);
  const tFittedText text = FitLine(GetSelectedText(), Font(), box.Width() - 2 * kArrowRoom);
  canvas.SelectFont(text.font);
  canvas.DrawText((box.left + box.right) / 2, middle + 1, text.text,
                  kTextOnPoint | (IsEnabled() ? 0 : kTextGreyed));
}

tAnswer tChoiceSpinner::OnKey(tKey key, bool pressed) {
  switch (key) {
    case tKey::Ent:
      if (pressed) return tAnswer::Taken;
      return selected < 0 ? tAnswer::Refused : tAnswer::Chosen;
    case tKey::Left:
    case tKey::Right:
      if (!pressed) return tAnswer::Taken;
      return Step(key == tKey::Left ? -1 : 1) ? tAnswer::Changed : tAnswer::Refused;
    default:
      return tAnswer::NotMine;
  }
}
