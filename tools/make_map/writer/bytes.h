#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "make_map/writer/geometry.h"

namespace mapmaker {

/** Bytes of a map file in the making. A value that its coding cannot hold throws. */
class tBytes {
 public:
  tBytes& U8(int64_t value) { return Little(value, 1); }
  tBytes& U16(int64_t value) { return Little(value, 2); }
  tBytes& U24(int64_t value) { return Little(value, 3); }
  tBytes& U32(int64_t value) { return Little(value, 4); }
  tBytes& U40(int64_t value) { return Little(value, 5); }

  /** One to four bytes; `atLeast` 4 gives a size that is known before the value. */
  tBytes& Packed(int64_t value, int atLeast = 1);
  tBytes& PackedSigned(int64_t value);
  tBytes& PackedList(std::span<const int> values);
  /** One byte, or 0x80 and two. */
  tBytes& Step(int64_t value);

  tBytes& Fixed8_8(double value);
  tBytes& Fixed16_8(double value);
  tBytes& Fixed24_8(double value);
  tBytes& Fixed16_16(double value);

  tBytes& Point(tPoint p) { return U32(p.x).U32(p.y); }
  tBytes& Box(const tBox& box) { return Point({box.x0, box.y0}).Point({box.x1, box.y1}); }
  tBytes& Text(std::string_view utf8);

  tBytes& Append(std::span<const uint8_t> more);
  tBytes& Append(const tBytes& more) { return Append(more.bytes); }
  /** Zeros up to that size. */
  tBytes& FillTo(size_t size);

  size_t Size() const { return bytes.size(); }
  const std::vector<uint8_t>& All() const { return bytes; }

 private:
  /** Takes signed and unsigned values of that width. */
  tBytes& Little(int64_t value, int width);

  std::vector<uint8_t> bytes;
};

/** A count, the offset of each record from the end of the offsets, and the records. */
class tOffsetTable {
 public:
  /** Where the next record is to be written. */
  tBytes& Next();
  /** Of the record that was begun last. */
  size_t LastOffset() const { return offsets.back(); }
  tBytes Bytes() const;

 private:
  std::vector<size_t> offsets;
  tBytes records;
};

}  // namespace mapmaker
