#include "ui/toolkit/name_entry.h"

#include <algorithm>

tNameEntry::tNameEntry(const tRect& place) : tTextEntry(place) { SetFormat(20); }

void tNameEntry::SetFormat(int maxLength) {
  SetPlaces(std::vector<tPlace>(std::max(maxLength, 1), {tCharacterSet::Text}));
}
