#include "ui/toolkit/text_entry.h"

#include <algorithm>

#include "graphics/graphics.h"

namespace {

constexpr int kMargin = 6;

bool IsCapital(tUnit unit) {
  tString lower(unit);
  lower.ToLower();
  return lower[0] != unit;
}

/** Writes on as the word began: names start with a capital, words of capitals go on with them. The
 *  Dutch "IJ" is one letter: that of IJmuiden. */
tUnit InCaseOf(const tString& text, int at, tUnit letter, tLanguage language) {
  const auto beginsAt = [&](int i) { return i == 0 || (i > 0 && text[i - 1] == tUnit(' ')); };
  const auto isIj = [&](int i, tUnit second) {
    return language == tLanguage::Dutch && beginsAt(i) && text[i] == tUnit('I') &&
           (second == tUnit('J') || second == tUnit('j'));
  };
  const bool begins = beginsAt(at) || isIj(at - 1, letter);
  const bool capitals = !begins && IsCapital(text[at - 1]) && !beginsAt(at - 1) &&
                        IsCapital(text[at - 2]) && !isIj(at - 2, text[at - 1]);
  tString cased(letter);
  if (begins || capitals) cased.ToUpper();
  return cased[0];
}

}  // namespace

void tTextEntry::SetPlaces(std::vector<tPlace> to) {
  places = std::move(to);
  cursor = std::max(FindPlace(-1, 1), 0);
  if (places.empty()) EndEdit();
  if (editing) FillPlaces();
}

/** One character for each place, as an edit needs it. */
void tTextEntry::FillPlaces() {
  content.Truncate(static_cast<int>(places.size()));
  for (std::size_t i = content.Length(); i < places.size(); ++i) content += places[i].fixed;
}

/** The next place that can be written on; -1 when there is none. */
int tTextEntry::FindPlace(int from, int direction) const {
  const int count = static_cast<int>(places.size());
  for (int i = from + direction; i >= 0 && i < count; i += direction) {
    if (places[i].set) return i;
  }
  return -1;
}

tString tTextEntry::GetText() const {
  tString text = content;
  text.TrimRight();
  return text;
}

bool tTextEntry::HasNewText() const {
  tString old = before;
  old.TrimRight();
  return tTextEntry::GetText() != old;
}

void tTextEntry::SetText(const tString& text) {
  content = text;
  if (editing) FillPlaces();
}

void tTextEntry::SetCursor(int place) {
  cursor = std::clamp(place, 0, std::max(static_cast<int>(places.size()) - 1, 0));
}

void tTextEntry::BeginEdit() {
  if (FindPlace(-1, 1) < 0) return;
  before = content;
  isTurned = false;
  FillPlaces();
  if (cursor >= content.Length() || !places[cursor].set) cursor = FindPlace(-1, 1);
  tField::BeginEdit();
}

void tTextEntry::EndEdit() {
  tField::EndEdit();
  cursor = std::max(FindPlace(-1, 1), 0);  // the next edit begins in front
}

bool tTextEntry::SpinAt(bool up) {
  const tCharacterSet set = *places[cursor].set;
  const tString characters = TextEntryCharacters(language, set);
  const int count = characters.Length();
  if (count == 0) return false;
  int at = characters.Find(content[cursor]);
  if (at < 0) {
    tString lower(content[cursor]);
    lower.ToLower();
    at = characters.Find(lower[0]);
  }
  // What is none of them yet begins with the first, whichever way the user goes.
  const int to = at < 0 ? 0 : (at + (up ? 1 : -1) + count) % count;
  const tUnit letter = characters[to];
  content[cursor] =
      set == tCharacterSet::Text ? InCaseOf(content, cursor, letter, language) : letter;
  return true;
}

tAnswer tTextEntry::OnKey(tKey key, bool pressed) {
  if (!editing) {
    if (key != tKey::Ent) return tAnswer::NotMine;
    if (!pressed) BeginEdit();
    return pressed || editing ? tAnswer::Taken : tAnswer::Refused;
  }
  switch (key) {
    case tKey::Ent:
    case tKey::Exit:
      if (pressed) return tAnswer::Taken;
      EndEdit();
      if (!isTurned || key == tKey::Exit) content = before;
      if (!isTurned) return key == tKey::Ent ? tAnswer::Activated : tAnswer::Taken;
      if (key == tKey::Exit) return tAnswer::Changed;
      Accept();
      return tAnswer::Accepted;
    case tKey::Up:
    case tKey::Down:
      if (!pressed) return tAnswer::Taken;
      if (!SpinAt(key == tKey::Up)) return tAnswer::Refused;
      isTurned = true;
      return tAnswer::Changed;
    case tKey::Left:
    case tKey::Right: {
      if (!pressed) return tAnswer::Taken;
      const int to = FindPlace(cursor, key == tKey::Left ? -1 : 1);
      if (to < 0) return tAnswer::Refused;
      cursor = to;
      return tAnswer::Taken;
    }
  }
  return tAnswer::NotMine;
}

void tTextEntry::Draw(tCanvas& canvas, tFocus focus) {
  if (!IsVisible()) return;
  DrawField(canvas, focus);
  if (!editing) return DrawValue(canvas, Shown());

  // Long texts slide under the box so that the cursor stays in sight.
  const tRect box = Box();
  const tRect clip = canvas.ClipRect();
  const tRect inner{box.left + 3, box.top + 2, box.right - 3, box.bottom - 2};
  tString text = Written();
  const bool isMarker = places[cursor].set == tCharacterSet::AmPm;
  const int marked = isMarker ? text.Length() - cursor : 1;
  // A blank is hard to see; the user shall see which one he is at.
  if (text[cursor] == tUnit(' ')) text[cursor] = '_';
  const int toCursor = tGraphics::GetTextExtent(Font(), text.Mid(0, cursor)).width;
  const int slide = std::max(toCursor - (inner.Width() - 2 * kMargin), 0);
  canvas.SetClipRect(inner.And(clip));
  canvas.SelectFont(Font());
  canvas.DrawTextHighlight({box.left + kMargin - slide, (box.top + box.bottom) / 2 + 1}, cursor,
                           marked, text, kTextCapMiddle, 1, 1);
  canvas.SetClipRect(clip);
}
