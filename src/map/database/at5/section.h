#pragma once

#include <vector>

#include "map/database/at5/reader.h"

struct tAT5Layer {
  int code = 0;
  int subLevels = 0;
};

/** A rectangle of a map at one level of detail, with a grid of blocks. */
struct tAT5Section {
  enum tFlag : std::uint8_t {
    kInUse = 0x1,
    kAlsoWithoutDetail = 0x2,  // drawn even when the user has switched map data off
    kVersioned = 0x8,
    kAlwaysDrawn = 0x10,
  };
  enum tKind : std::uint8_t { kBase = 1, kLines = 2, kOther = 3 };
  /** Of scales: with its largest, without its smallest. */
  struct tBand {
    float largest = 0, smallest = 0;
    bool Contains(float scale) const { return smallest < scale && scale <= largest; }
  };

  std::uint8_t flags = 0;
  std::uint8_t kind = 0;
  /** Adds detail to other maps; one that does not takes their place. */
  bool isOverlay = false;
  tMercatorRect place;
  /** Metres in a unit of its lines. */
  int resolution = 0;
  std::int64_t gridPosition = 0;
  /** A point that repeats the one before is followed by a gap. */
  std::vector<tMercatorPoint> outline;
  /** Where it is drawn, and where it looks best. */
  tBand outer, preferred;
  /** Rising. */
  std::vector<tAT5Layer> layers;
};

/** The reader stands at the directory of the sections. None when one is damaged. A companion file
 *  has the grids' positions in the map file as they are. */
std::vector<tAT5Section> ReadSections(tAT5Reader& in, int variant, bool offsetsAsStored);
