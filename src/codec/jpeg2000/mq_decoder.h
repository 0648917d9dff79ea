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

/** One step of the probability estimation, for one expected symbol. */
struct tJ2kState {
  uint64_t qe;                // of the less probable symbol, in the upper 16 bits
  const tJ2kState* after[3];  // nothing learnt, the more and the less probable symbol
  uint32_t moreProbable;
};

/** The adaptive probabilities of one code-block. */
class tJ2kProbabilities {
 public:
  tJ2kProbabilities() { Reset(); }
  void Reset();
  const tJ2kState*& operator[](uint32_t context) { return states[context]; }

 private:
  std::array<const tJ2kState*, kContextCount> states;
};

/** The arithmetic decoder. Its data must end with two bytes 0xFF.
 *
 *  What comes next cannot be foretold: that is what compression is about. A branch on it costs more
 *  than all the arithmetic, so Decode makes do without any. */
class tJ2kMqDecoder {
 public:
  static constexpr bool kIsRaw = false;

  tJ2kMqDecoder(const uint8_t* data, tJ2kProbabilities& probabilities)
      : probabilities(&probabilities), next(data) {
    Refill();
  }

  /** Whether the data was used up; from there on it reads as ones. */
  bool HasEnded() const { return ended; }

  [[gnu::always_inline]] uint32_t Decode(uint32_t context) {
    const tJ2kState*& state = (*probabilities)[context];
    const tJ2kState* const now = state;
    const uint64_t qe = now->qe;
    const uint64_t upper = interval - qe;
    const bool isLower = code < qe;
    // The smaller part stands for the less probable symbol, wherever it lies.
    const uint32_t isLess = isLower != (upper < qe);
    const uint64_t lower = 0 - static_cast<uint64_t>(isLower);
    code -= qe & ~lower;
    interval = upper ^ ((upper ^ qe) & lower);
    // Nothing is learnt while the interval is large enough.
    state = now->after[isLess + 1 - (interval >> 63)];
    const int shift = __builtin_clzll(interval);
    interval <<= shift;
    code <<= shift;
    ahead -= shift;
    if (ahead < 0) [[unlikely]]
      Refill();
    return now->moreProbable ^ isLess;
  }

  /** The same for a decision that hardly ever surprises. */
  [[gnu::always_inline]] uint32_t DecodeExpected(uint32_t context) {
    const tJ2kState* state = (*probabilities)[context];
    if (state->qe > Credit()) [[unlikely]]
      return Decode(context);
    interval -= state->qe;
    code -= state->qe;
    return state->moreProbable;
  }

  /** Takes so many zeros at once, if they are expected and change nothing. */
  bool TakeZeros(uint32_t context, uint32_t length) {
    const tJ2kState* state = (*probabilities)[context];
    const uint64_t cost = (state->qe >> 8) * length;
    if (state->moreProbable || cost > Credit() >> 8) return false;
    interval -= cost << 8;
    code -= cost << 8;
    return true;
  }

 private:
  static constexpr uint64_t kHalf = uint64_t{1} << 63;

  /** What may be taken from both before the interval gets too small or the code value leaves the
   *  part of the more probable symbol. */
  uint64_t Credit() const { return std::min(interval - kHalf, code); }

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
  uint64_t interval = kHalf;  // its upper 16 bits count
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
