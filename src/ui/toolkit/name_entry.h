#pragma once

#include "ui/toolkit/text_entry.h"

/** An entry for names and other free text. It also shows a text of any length, cut to its width. What
 *  is longer than the user may write keeps its length when he looks into it. */
class tNameEntry : public tTextEntry {
 public:
  explicit tNameEntry(const tRect& place);
  tControlKind GetKind() const override { return tControlKind::NameEntry; }
  void SetFormat(int most);
  void SetText(const tString& text);

 private:
  void MakeRoomFor(const tString& text);

  int maxLength = 20;
};
