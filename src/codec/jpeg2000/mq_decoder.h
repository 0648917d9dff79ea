#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>

/** What a decision is about; each kind learns its own probability. */
enum tJ2kContext : uint8_t {
  kRunContext = 0,
  kZeroContext = 1,         // 9 of them
  kSignContext = 10,        // 5
  kRefinementContext = 15,  // 3
  kUniformContext = 18,
  kContextCount = 19,
};

/** The adaptive probabilities of one code-block. */
class tJ2kProbabilities {
 public:
  struct tState {
    uint64_t qe;  // of the less probable symbol, in the upper 16 bits
    uint32_t moreProbable;
    uint8_t afterMore, afterLess;  // states that follow
  };

  tJ2kProbabilities() { Reset(); }
  void Reset();
  tState& operator[](uint32_t context) { return states[context]; }

  /** Two states for each of the 47 steps of the estimation: odd ones expect a 1. */
  static const std::array<tState, 94> kStates;

 private:
  std::array<tState, kContextCount> states;
};

/** The arithmetic decoder. Its data must end with two bytes 0xFF.
 *
 *  The interval A and the code value C are kept as they will be once `credit` is added to both.
 *  While the more probable symbol comes without the interval getting too small, only the credit
 *  shrinks: one subtraction and one test for most of all decisions. */
class tJ2kMqDecoder {
 public:
  static constexpr bool kIsRaw = false;

  tJ2kMqDecoder(const uint8_t* data, tJ2kProbabilities& probabilities)
      : probabilities(&probabilities), next(data) {
    Refill();
    Split(kHalf);
  }

  /** Whether the data was used up; from there on it reads as ones. */
  bool HasEnded() const { return ended; }

  [[gnu::always_inline]] uint32_t Decode(uint32_t context) {
    tJ2kProbabilities::tState& state = (*probabilities)[context];
    credit -= static_cast<int64_t>(state.qe);
    if (credit >= 0) [[likely]]
      return state.moreProbable;
    return Settle(state);
  }

 private:
  static constexpr uint64_t kHalf = uint64_t{1} << 63;

  void Split(uint64_t interval) {
    credit = static_cast<int64_t>(std::min(interval - kHalf, code));
    intervalRest = interval - static_cast<uint64_t>(credit);
    code -= static_cast<uint64_t>(credit);
  }

  [[gnu::always_inline]] uint32_t Settle(tJ2kProbabilities::tState& state) {
    const uint64_t qe = state.qe;
    const uint64_t upper = intervalRest + static_cast<uint64_t>(credit);  // without the qe below it
    const uint64_t value = code + static_cast<uint64_t>(credit) + qe;
    const bool isLower = value < qe;
    // The smaller part stands for the less probable symbol, wherever it lies.
    const bool isLess = isLower != (upper < qe);
    const uint32_t bit = state.moreProbable ^ static_cast<uint32_t>(isLess);
    uint64_t interval = isLower ? qe : upper;
    code = isLower ? value : value - qe;
    state = tJ2kProbabilities::kStates[isLess ? state.afterLess : state.afterMore];
    const int shift = std::countl_zero(interval);
    interval <<= shift;
    code <<= shift;
    ahead -= shift;
    if (ahead < 0) Refill();
    Split(interval);
    return bit;
  }

  /** Adds whole bytes below the bits that are there. After a byte 0xFF the next one overlaps it by
   *  one bit, which may carry. */
  void Refill() {
    while (ahead <= 40) {
      const bool stuffed = last == 0xFF;
      if (stuffed && *next > 0x8F) {
        ended = true;
        code += uint64_t{0xFF} << (40 - ahead);
        ahead += 8;
        continue;
      }
      last = *next++;
      code += uint64_t{last} << (40 - ahead + stuffed);
      ahead += 8 - stuffed;
    }
  }

  tJ2kProbabilities* probabilities;
  int64_t credit = 0;
  uint64_t intervalRest = 0;
  uint64_t code = 0;
  int ahead = -15;  // bits of the code value below its upper 16
  uint32_t last = 0;
  const uint8_t* next;
  bool ended = false;
};

/** Bits that were stored as they are, under the same rule for bytes after 0xFF. */
class tJ2kRawDecoder {
 public:
  static constexpr bool kIsRaw = true;

  explicit tJ2kRawDecoder(const uint8_t* data) : next(data) {}

  bool HasEnded() const { return ended; }

  uint32_t Decode(uint32_t) {
    if (left == 0) {
      left = last == 0xFF ? 7 : 8;
      if (last == 0xFF && *next > 0x8F) {
        ended = true;
        left = 8;
      } else {
        last = *next++;
      }
    }
    return last >> --left & 1;
  }

 private:
  const uint8_t* next;
  uint32_t last = 0;
  uint32_t left = 0;
  bool ended = false;
};
