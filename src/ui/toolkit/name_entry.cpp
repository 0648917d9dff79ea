#include "ui/toolkit/name_entry.h"

#include <algorithm>

tNameEntry::tNameEntry(const tRect& place) : tTextEntry(place) { MakeRoomFor(content); }

void tNameEntry::SetFormat(int most) {
  maxLength = std::max(most, 1);
  MakeRoomFor(GetText());
}

void tNameEntry::SetText(const tString& text) {
  MakeRoomFor(text);
  tTextEntry::SetText(text);
}

void tNameEntry::MakeRoomFor(const tString& text) {
  const std::size_t count = std::max(maxLength, text.Length());
  if (count != places.size()) SetPlaces(std::vector<tPlace>(count, {tCharacterSet::Text}));
}
