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

  /** Hides the entry when the notation has no such line. */
  void SetFormat(const tPositionFormat& format);
  /** Shows its line of a position that was written with '0' as fill. */
  void SetPosition(const tPositionText& text);
  /** Leaves its directions, for a position that is near that one. */
  void ClearDigits();
  tString GetText() const override;

 protected:
  tString Shown() const override;

 private:
  const int line;
};
