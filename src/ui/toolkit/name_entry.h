#pragma once

#include "ui/toolkit/text_entry.h"

/** An entry for names and other free text. It also shows a text of any length, cut to its width. */
class tNameEntry : public tTextEntry {
 public:
  explicit tNameEntry(const tRect& place);
  tControlKind GetKind() const override { return tControlKind::NameEntry; }
  void SetFormat(int maxLength);
};
