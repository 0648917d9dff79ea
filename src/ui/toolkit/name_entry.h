#pragma once

#include <functional>

#include "ui/toolkit/text_entry.h"

/** An entry for names and other free text. It also shows a text of any length, cut to its width. */
class tNameEntry : public tTextEntry {
 public:
  explicit tNameEntry(const tRect& place);
  tControlKind GetKind() const override { return tControlKind::NameEntry; }
  void SetFormat(int maxLength);

  /** Up and Down look a name up instead of going through the letters: given the text and the
   * cursor, the function gives the name with the next letter there, or the same text when there is
   * none. */
  using tSpin = std::function<tString(bool up, const tString& text, int cursor)>;
  void SetSpin(tSpin function) { spin = std::move(function); }

 protected:
  bool SpinAt(bool up) override;

 private:
  tSpin spin;
};
