#pragma once

#include <initializer_list>

#include "ui/toolkit/text_entry.h"

/** So many places in a row that hold the same kind of characters. */
struct tEntrySegment {
  tCharacterSet set;
  int width;
};

/** An entry of segments: a postal code, a pattern of stars and blanks. All places count, blanks
 *  included. */
class tCodeEntry : public tTextEntry {
 public:
  using tTextEntry::tTextEntry;
  tControlKind GetKind() const override { return tControlKind::CodeEntry; }
  void SetSegments(std::initializer_list<tEntrySegment> segments);
  tString GetText() const override { return content; }
};
