#pragma once

#include <cstdint>
#include <span>

#include "core/byte_array.h"

/** Packs bits by how likely they are (a binary range coder): a bit that mostly has the same value
 *  takes a small part of a bit of room. What is packed and unpacked must run the same way. */
class tBitLikelihood {
 public:
  /** How much of the range a 0 gets. */
  std::uint32_t ShareOfZero(std::uint32_t range) const { return (range >> kBits) * zero; }
  void Learn(bool bit) {
    bit ? zero -= zero >> kSlowness : zero += ((1 << kBits) - zero) >> kSlowness;
  }

 private:
  static constexpr int kBits = 12;
  static constexpr int kSlowness = 5;
  std::uint16_t zero = 1 << (kBits - 1);
};

class tBitPacker {
 public:
  void Put(tBitLikelihood& likelihood, bool bit);
  /** Bits without a likely value, the highest first. */
  void PutEven(std::uint32_t value, int bits);
  /** The most bytes there would be if it ended here. */
  int Size() const { return static_cast<int>(bytes.size() + pending + kTail); }
  tByteArray Finish();

 private:
  static constexpr int kTail = 5;
  void Shift();

  tByteArray bytes;
  std::uint64_t low = 0;
  std::uint32_t range = UINT32_MAX;
  std::uint8_t held = 0;      // a byte that a carry may still reach,
  std::uint32_t pending = 0;  // and how many 0xFF follow it
  bool isFirst = true;
};

class tBitUnpacker {
 public:
  explicit tBitUnpacker(std::span<const std::uint8_t> bytes);
  bool Take(tBitLikelihood& likelihood);
  std::uint32_t TakeEven(int bits);
  /** True when there were too few bytes for what was taken. */
  bool RanOut() const { return ranOut; }

 private:
  void Fill();

  std::span<const std::uint8_t> rest;
  std::uint32_t range = UINT32_MAX;
  std::uint32_t code = 0;
  bool ranOut = false;
};
