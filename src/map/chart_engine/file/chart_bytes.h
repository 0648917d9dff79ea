#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/little_endian.h"
#include "map/chart_engine/file/chart_source.h"
#include "map/chart_engine/geo/mercator.h"

namespace chart {

/** The bytes of an open chart, of which the pages that were used last stay in memory. For one task
 *  at a time. */
class tChartBytes {
 public:
  explicit tChartBytes(std::unique_ptr<tChartSource> source);

  /** From now on positions count from here. Inside the file. */
  void SetBase(uint32_t position) { base = position; }
  uint32_t Size() const { return fileSize - base; }

 private:
  friend class tCursor;
  static constexpr uint32_t kPageSize = 4096;
  static constexpr size_t kPagesKept = 512;

  struct tPage {
    uint32_t number;
    uint64_t lastUse;
    std::vector<uint8_t> bytes;
  };
  /** Null when the source fails. */
  std::shared_ptr<const tPage> Page(uint32_t number);

  std::unique_ptr<tChartSource> source;
  uint32_t fileSize;
  uint32_t base = 0;
  uint64_t uses = 0;
  std::vector<std::shared_ptr<tPage>> byNumber;
  std::vector<tPage*> kept;
};

/** Reads a chart from some position on. A read behind the end, or of what the card did not give,
 *  yields zeros and leaves the cursor failed for good. So read what belongs together, then ask:
 *
 *      const tPoint place = in.Point();
 *      const uint16_t depth = in.U16();
 *      if (!in) return;
 */
class tCursor {
 public:
  tCursor(tChartBytes& bytes, uint64_t position) : bytes(&bytes) { Seek(position); }

  explicit operator bool() const { return !failed; }
  void Fail();

  uint32_t Position() const { return stopPosition - static_cast<uint32_t>(stop - next); }
  /** Fails behind the end. */
  tCursor& Seek(uint64_t position);
  tCursor& Skip(uint64_t count) { return Seek(Position() + count); }

  uint8_t U8() { return next != stop || Refill() ? *next++ : 0; }
  int8_t I8() { return static_cast<int8_t>(U8()); }
  uint16_t U16() { return static_cast<uint16_t>(Unsigned(2)); }
  int16_t I16() { return static_cast<int16_t>(U16()); }
  uint32_t U24() { return Unsigned(3); }
  uint32_t U32() { return Unsigned(4); }
  int32_t I32() { return static_cast<int32_t>(U32()); }
  /** Of 1 to 4 bytes. */
  uint32_t Unsigned(int width) {
    if (stop - next < 4) return UnsignedByBytes(width);
    const uint32_t value = LoadLittle<uint32_t>(next) & ~uint32_t{0} >> (32 - 8 * width);
    next += width;
    return value;
  }
  /** Two i32, and two u16. */
  tPoint Point() { return {I32(), I32()}; }
  tPoint ShortPoint() { return {U16(), U16()}; }

  void Read(std::span<uint8_t> out);
  /** Up to a zero byte, but no more than `longest` characters. */
  std::string Text(size_t longest);

 private:
  bool Refill();
  uint32_t UnsignedByBytes(int width);

  tChartBytes* bytes;
  std::shared_ptr<const tChartBytes::tPage> page;
  const uint8_t* next = nullptr;
  const uint8_t* stop = nullptr;
  uint32_t stopPosition = 0;
  bool failed = false;
};

}  // namespace chart
