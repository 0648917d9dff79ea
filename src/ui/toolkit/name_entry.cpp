#include "ui/toolkit/name_entry.h"

#include <algorithm>

tNameEntry::tNameEntry(const tRect& place) : tTextEntry(place) { SetFormat(20); }

void tNameEntry::SetFormat(int maxLength) {
  SetPlaces(std::vector<tPlace>(std::max(maxLength, 1), {tCharacterSet::Text}));
}

bool tNameEntry::SpinAt(bool up) {
  if (!spin) return tTextEntry::SpinAt(up);
  const tString found = spin(up, GetText(), cursor);
  if (found == GetText()) return false;
  SetText(found);
  return true;
}
