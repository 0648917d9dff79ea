#pragma once

#include <optional>

#include "map/chart_engine/file/chart_bytes.h"

namespace chart {

/** The head of a record of an nv2 file; docs/chart_files.md has their bodies. */
struct tRecord {
  enum tType : uint8_t {
    kLink = 0,  // also the end of a list
    kMaps = 4,
    kLanguages = 5,
    kContainers = 6,
    kInformation = 16,
    kMapHeader = 17,
    kLayer = 18,
    kIndexBox = 19,
    kTexts = 48,
  };

  uint16_t head = 0;
  uint32_t start = 0;  // of the body
  uint32_t end = 0;

  int Type() const { return head & 0x3F; }
  /** The bytes of its length, and of the counts in it. */
  int CountWidth() const { return std::min(1 << (head >> 6 & 3), 4); }
  int UnitCode() const { return head >> 8 & 7; }
  /** Another feature at the same place follows. */
  bool MoreHere() const { return head & 0x4000; }
  bool IsMarked() const { return head & 0x8000; }
  uint32_t Length() const { return end - start; }
};

/** Leaves the cursor at the body. What can't be read, or does not lie in the file, fails the cursor
 *  and comes back as a link, which ends every list. */
tRecord ReadRecord(tCursor& in, uint32_t fileSize);

/** The first marked record of a type in the chain of main records. */
std::optional<tRecord> FindRecord(tChartBytes& bytes, tRecord::tType type);

}  // namespace chart
