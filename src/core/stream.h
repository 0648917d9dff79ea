#pragma once

#include <cstdint>
#include <span>

#include "core/little_endian.h"
#include "core/ref.h"

class tString;

/** Typed little-endian reading and writing over a buffer; where the bytes come from and go to is
 *  the subclass's business. Calls chain:
 *
 *      stream.WriteInt16(kind).WriteBool(on);
 *      stream.ReadInt16(kind).ReadBool(on);
 *
 *  The name of a call is the width in the stream; the variable may be any integer, bool or enum.
 *  When the input runs out, a read leaves its variable as it was. What no longer fits is not
 *  written, and Overflow() tells so from then on. A stream belongs to one task. */
class tStream : public tObject {
 public:
  tStream() = default;
  tStream(const tStream&) = delete;
  tStream& operator=(const tStream&) = delete;

  // clang-format off
  template <class T> tStream& ReadInt8(T& v) { return Read<std::int8_t>(v); }
  template <class T> tStream& ReadUInt8(T& v) { return Read<std::uint8_t>(v); }
  template <class T> tStream& ReadInt16(T& v) { return Read<std::int16_t>(v); }
  template <class T> tStream& ReadUInt16(T& v) { return Read<std::uint16_t>(v); }
  template <class T> tStream& ReadInt32(T& v) { return Read<std::int32_t>(v); }
  template <class T> tStream& ReadUInt32(T& v) { return Read<std::uint32_t>(v); }
  tStream& ReadBool(bool& v) { return Read<std::uint8_t>(v); }
  tStream& ReadFloat(float& v) { return Read<float>(v); }
  tStream& ReadDouble(double& v) { return Read<double>(v); }

  template <class T> tStream& WriteInt8(T v) { return Write(static_cast<std::int8_t>(v)); }
  template <class T> tStream& WriteUInt8(T v) { return Write(static_cast<std::uint8_t>(v)); }
  template <class T> tStream& WriteInt16(T v) { return Write(static_cast<std::int16_t>(v)); }
  template <class T> tStream& WriteUInt16(T v) { return Write(static_cast<std::uint16_t>(v)); }
  template <class T> tStream& WriteInt32(T v) { return Write(static_cast<std::int32_t>(v)); }
  template <class T> tStream& WriteUInt32(T v) { return Write(static_cast<std::uint32_t>(v)); }
  tStream& WriteBool(bool v) { return Write<std::uint8_t>(v); }
  tStream& WriteFloat(float v) { return Write(v); }
  tStream& WriteDouble(double v) { return Write(v); }
  // clang-format on

  /** The same with the width as a type, for templates. */
  template <class Wire, class T>
  tStream& Read(T& v) {
    if (!CanRead(sizeof(Wire))) return *this;
    v = static_cast<T>(LoadLittle<Wire>(buffer + readPos));
    readPos += sizeof(Wire);
    return *this;
  }
  template <class Wire>
  tStream& Write(Wire v) {
    if (!CanWrite(sizeof v)) return *this;
    StoreLittle(buffer + writePos, v);
    writePos += sizeof v;
    return *this;
  }

  /** Fills as much of `bytes` as the input has. */
  tStream& ReadBytes(std::span<std::uint8_t> bytes);
  tStream& WriteBytes(std::span<const std::uint8_t> bytes);

  /** A text of at most 1024 bytes behind its int32 count; longer ones are cut. A count out of range
   *  reads as an empty text. */
  tStream& ReadString(tString& text);
  tStream& WriteString(const tString& text);

  /** One byte, or an escape byte (0x80 signed, 0xFF unsigned) and two bytes. Packed numbers are
   *  read only where their longest form would fit. */
  tStream& ReadPackedInt16(std::int16_t& v);
  tStream& ReadPackedUInt16(std::uint16_t& v);
  tStream& ReadPackedInt16Pair(std::int16_t& a, std::int16_t& b);
  /** One to four bytes; the low bits of the first give the width. All ones read as -1. */
  tStream& ReadPackedUInt(std::int32_t& v);
  tStream& ReadPackedInt(std::int32_t& v);

  /** True since the first write that found no room. */
  bool Overflow() const { return overflow; }

 protected:
  /** Makes more bytes readable at `readPos` and keeps those not yet read; false when there are
   *  none. With `readPastEnd` set it then leaves filler bytes, which reads take. */
  virtual bool Refill() = 0;
  /** Makes room at `writePos`; false when there is none. */
  virtual bool Flush() = 0;

  /** Points the stream at n bytes, both positions at the start. */
  void SetBuffer(std::uint8_t* bytes, int n);

  bool readPastEnd = false;
  int readPos = 0;
  int readEnd = 0;
  int writePos = 0;
  int writeEnd = 0;
  std::uint8_t* buffer = nullptr;

 private:
  bool CanRead(int n) { return readEnd - readPos >= n || ReadMore(n); }
  bool CanWrite(int n) { return writeEnd - writePos >= n || MakeRoom(n); }
  bool ReadMore(int n);
  bool MakeRoom(int n);

  bool overflow = false;
};
