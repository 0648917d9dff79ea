#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/geo/screen_point.h"
#include "graphics/pixmap.h"
#include "map/database/at5/reader.h"

/** The tables of a map file that lie outside its blocks. Positions count from the file's start. */

/** Records of any length, found through a word of 32 bits for each. */
struct tAT5OffsetTable {
  /** Of the first word. */
  std::int32_t position = 0;
  int count = 0;
  /** What the words count from. */
  std::int32_t pool = 0;

  /** The reader stands at the count. Empty when it is damaged. */
  static tAT5OffsetTable Read(tAT5Reader& in);
  /** To a record; false when there is none of this number. */
  bool Seek(tAT5Reader& in, int index) const;
  /** Of a table of texts; empty when there is none. */
  tString TextAt(tAT5Reader& in, int index) const {
    return Seek(in, index) ? in.Text() : tString();
  }
};

/** Which of the ways in which the map is drawn for different screens suits ours; -1 when none. */
int SelectDisplayVariant(tAT5Reader& in);

/** A definition or a symbol. */
struct tAT5TableEntry {
  /** In 8 bits, with markup. */
  std::string name;
  /** Of its record for the display variant, if it has one. */
  std::optional<std::int64_t> position;
};
std::vector<tAT5TableEntry> ReadTableEntryList(tAT5Reader& in, int variant);

struct tAT5Symbol {
  tBitmap bitmap;
  tScreenPoint hotSpot;
};
/** Nothing for a kind of picture that is no symbol, or one that is too large. */
std::optional<tAT5Symbol> ReadPatternBitmap(tAT5Reader& in);
