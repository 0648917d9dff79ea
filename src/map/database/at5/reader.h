#pragma once

#include <cstdint>
#include <vector>

#include "core/geo/mercator.h"
#include "core/text/string.h"
#include "storage/file_reader.h"

/** Reads the fields of a map file, or of a stretch of it. Behind the end come zeros, and no count is
 *  believed that the bytes left could not hold: so a loop over a count always ends soon, and one
 *  look at IsGood() after a record tells whether it was whole. The next SeekTo starts afresh. */
class tAT5Reader : public tFileReader {
 public:
  /** A stretch in memory has this many bytes more than its length, which are never used. */
  static constexpr int kSlack = 8;

  /** Of the map's format, which the layout of some records depends on. */
  int version = 0;

  bool Open(std::int32_t fileId);
  /** The copy of `length` bytes that lie at `filePosition`. */
  void OpenStretch(const tRefArray<std::uint8_t>& bytes, std::int32_t length,
                   std::int32_t filePosition = 0);
  /** What lies from here on counts as behind the end. */
  void EndAt(std::int32_t position) { end = std::min(position, Size()); }

  /** Any position will do; one outside the file makes the reader not good. */
  void SeekTo(std::int64_t position);
  void Skip(std::int64_t bytes) { SeekTo(Position() + bytes); }
  std::int32_t FilePosition() const { return start + Position(); }
  std::int32_t BytesLeft() const { return IsClosed() ? 0 : std::max(end - Position(), 0); }
  bool AtEnd() const { return BytesLeft() == 0; }
  /** False when reading ran over the end, a count was nonsense, or the card is gone. */
  bool IsGood() const { return !IsClosed() && Position() <= end; }
  void Fail() { Seek(end + 1); }

  std::uint8_t Byte() { return Next<std::uint8_t>(); }
  std::int8_t Int8() { return Next<std::int8_t>(); }
  std::uint16_t UInt16() { return Next<std::uint16_t>(); }
  std::int16_t Int16() { return Next<std::int16_t>(); }
  std::uint32_t UInt32() { return Next<std::uint32_t>(); }
  std::int32_t Int32() { return Next<std::int32_t>(); }
  std::int32_t UInt24();
  std::int64_t UInt40();
  /** 0 to 2^29 - 2, or -1. */
  std::int32_t Packed();
  std::int32_t PackedSigned();

  /** By the bits before and behind the point. */
  float Fixed8_8() { return Int16() / 256.0f; }
  float Fixed24_8() { return static_cast<float>(Int32() / 256.0); }
  double Fixed16_16() { return Int32() / 65536.0; }

  tMercatorPoint Point();
  /** Two corners, brought to where sums of coordinates cannot overflow. */
  tMercatorRect Rect();
  /** From one vertex to the next. */
  tMercatorPoint Step() {
    constexpr std::uint8_t kEscape = 0x80;
    if (readEnd - readPos < 2 || buffer[readPos] == kEscape || buffer[readPos + 1] == kEscape) {
      return LongStep();
    }
    readPos += 2;
    return {static_cast<std::int8_t>(buffer[readPos - 1]),
            static_cast<std::int8_t>(buffer[readPos - 2])};
  }

  /** Texts of 20000 bytes and more read as empty, and their bytes stay unread. */
  tString Text();
  void SkipText() { Skip(TextLength()); }

  /** A packed count of items of at least so many bytes each; 0 when they cannot be there. */
  int Count(int bytesEach) { return Checked(Packed(), bytesEach); }
  int Checked(std::int64_t count, int bytesEach);
  /** A count and as many packed numbers. */
  void ReadIds(std::vector<std::int32_t>& ids);
  /** Null when the bytes are not there, or memory is short. `slack` zeros follow them. */
  tRefArray<std::uint8_t> Bytes(std::int32_t length, int slack = 0);

 private:
  template <class T>
  T Next() {
    T value = 0;
    Read<T>(value);
    return value;
  }
  tMercatorPoint LongStep();
  int TextLength();

  std::int32_t start = 0;
  std::int32_t end = 0;
};
