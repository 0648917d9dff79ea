#pragma once

#include <span>

#include "codec/jpeg2000/failure.h"
#include "codec/jpeg2000/stream.h"

/** Reads packet headers bit by bit, from the stream or from headers that were packed together.
 *  After a byte 0xFF the next one holds 7 bits, so that no marker can appear in a header. */
class tJ2kBitReader {
 public:
  explicit tJ2kBitReader(tJ2kStream& stream) : stream(&stream) {}
  explicit tJ2kBitReader(std::span<const uint8_t> packed) : packed(packed) {}

  void MoveTo(uint32_t to) {
    position = to;
    left = 0;
    current = 0;
  }
  /** The next byte that no bit was taken from. */
  uint32_t Position() const { return position; }

  uint32_t Bit() {
    if (left == 0) Next();
    return current >> --left & 1;
  }
  uint32_t Bits(uint32_t count) {
    uint32_t value = 0;
    while (count--) value = value << 1 | Bit();
    return value;
  }

  /** To the next whole byte; a last byte of 0xFF is followed by one that only guards it. */
  void Align() {
    if (current == 0xFF) Next();
    left = 0;
    current = 0;
  }
  /** Passes over a marker with its contents when it stands here. */
  void Skip(uint8_t marker, uint32_t length) {
    if (Peek(position) == 0xFF && Peek(position + 1) == marker) position += length;
  }

 private:
  int Peek(uint32_t at) {
    if (stream) return stream->Peek(at);
    return at < packed.size() ? packed[at] : -1;
  }
  void Next() {
    const int byte = Peek(position);
    J2kRequire(byte >= 0 && !(current == 0xFF && byte > 0x7F), kJ2kDataEnded);
    left = current == 0xFF ? 7 : 8;
    current = static_cast<uint32_t>(byte);
    ++position;
  }

  tJ2kStream* stream = nullptr;
  std::span<const uint8_t> packed;
  uint32_t position = 0;
  uint32_t current = 0;
  uint32_t left = 0;
};
