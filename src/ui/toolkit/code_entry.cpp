#include "ui/toolkit/code_entry.h"

void tCodeEntry::SetSegments(std::initializer_list<tEntrySegment> segments) {
  std::vector<tPlace> to;
  for (const tEntrySegment& segment : segments) to.insert(to.end(), segment.width, {segment.set});
  SetPlaces(std::move(to));
}
