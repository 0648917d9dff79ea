#pragma once

#include "core/geo/position_format.h"
#include "ui/toolkit/text_entry.h"

/** One line of a position, in the notation that the user chose. A digit that is not there yet reads
 *  "-". The entry names itself after what its line means. */
class tCoordinateEntry : public tTextEntry {
 public:
  /** Lines count from 0. */
  explicit tCoordinateEntry(const tRect& place, int line = 0);
  tControlKind GetKind() const override { return tControlKind::CoordinateEntry; }

  void SetLabelLanguage(tLanguage to);
  /** Hides itself when the notation needs no such line. */
  void SetFormat(const tPositionFormat& to);
  /** Shows its line of a position. */
  void SetPosition(const tPositionText& text) { SetText(text.lines[line]); }
  tString GetText() const override { return content; }

 private:
  const int line;
};
