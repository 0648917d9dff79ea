#include "codec/jpeg2000/coding_passes.h"

#include <algorithm>

#include "codec/jpeg2000/processor.h"
#include "codec/jpeg2000/row_kernels.h"

namespace {

// A column's word has three bits for each row from the one above the stripe to the one below it:
// whether the left neighbour, the sample itself and the right neighbour are significant. Shifted by
// three for each row, its lowest nine bits are a sample and its neighbours. The upper half tells in
// the same places which of them are negative. Bits beyond the 18 of each half mean nothing.
constexpr uint32_t kNegative = 32;
constexpr uint32_t kBitsOfStripe = 12;

constexpr uint64_t kTopRow = 0x1111111111111111;
constexpr uint64_t kBottomRow = kTopRow << 3;

// Neighbours that are still to come when a sample of a given row is reached, from its own bit on.
constexpr uint64_t kLater[4] = {0b110010, 0b111010, 0b111010, 0b011000};

using tZeroContexts = std::array<uint8_t, 512>;

constexpr tZeroContexts MakeZeroContexts(tJ2kOrientation orientation) {
  tZeroContexts contexts{};
  for (uint32_t i = 0; i < contexts.size(); ++i) {
    const auto is = [i](uint32_t bit) { return i >> bit & 1; };
    uint32_t h = is(3) + is(5), v = is(1) + is(7);
    const uint32_t d = is(0) + is(2) + is(6) + is(8);
    uint32_t label = 0;
    if (orientation == kHH) {
      const uint32_t hv = std::min(h + v, 2u);
      label = d >= 3 ? 8 : d == 2 ? 6 + std::min(hv, 1u) : 3 * d + hv;
    } else {
      if (orientation == kHL) std::swap(h, v);
      if (h == 2) {
        label = 8;
      } else if (h == 1) {
        label = v ? 7 : d ? 6 : 5;
      } else {
        label = v ? 2 + v : std::min(d, 2u);
      }
    }
    contexts[i] = static_cast<uint8_t>(kZeroContext + label);
  }
  return contexts;
}

constexpr tZeroContexts kZeroContextsOf[] = {MakeZeroContexts(kLL), MakeZeroContexts(kHL),
                                             MakeZeroContexts(kLH), MakeZeroContexts(kHH)};

constexpr uint8_t kFlipSign = 0x80;

/** By the significance (odd bits) and the sign (the bit below each) of the direct neighbours. */
constexpr std::array<uint8_t, 256> MakeSignContexts() {
  std::array<uint8_t, 256> contexts{};
  for (uint32_t i = 0; i < contexts.size(); ++i) {
    const auto sign = [i](uint32_t bit) {
      return i >> bit & 1 ? (i >> (bit - 1) & 1 ? -1 : 1) : 0;
    };
    int h = std::clamp(sign(3) + sign(5), -1, 1);
    int v = std::clamp(sign(1) + sign(7), -1, 1);
    const bool flip = h < 0 || (h == 0 && v < 0);
    if (flip) {
      h = -h;
      v = -v;
    }
    const int label = h ? 3 + v : v;
    contexts[i] = static_cast<uint8_t>((kSignContext + label) | (flip ? kFlipSign : 0));
  }
  return contexts;
}

constexpr std::array<uint8_t, 256> kSignContexts = MakeSignContexts();

}  // namespace

template <uint32_t kGroups>
void tJ2kCodingPasses<kGroups>::Start(uint32_t width, uint32_t height, tJ2kOrientation orientation,
                                      bool causal, uint32_t highest) {
  groupsAcross = (width + 15) / 16;
  stripes = (height + 3) / 4;
  zeroContexts = kZeroContextsOf[orientation].data();
  seenFromAbove = causal ? 0 : ~uint64_t{0};
  plane = highest;
  groups.assign(kGroupStep * (stripes + 2), tGroup{});
  columns.assign(kColumnStep * (stripes + 2), 0);
  values.assign(kWidest * 4 * stripes, 0);
  for (uint32_t s = 0; s < stripes; ++s) {
    const uint32_t rows = std::min(height - 4 * s, 4u);
    for (uint32_t g = 0; g < groupsAcross; ++g) {
      const uint32_t across = std::min(width - 16 * g, 16u);
      const uint64_t inColumns = across == 16 ? ~uint64_t{0} : (uint64_t{1} << 4 * across) - 1;
      groups[(s + 1) * kGroupStep + g + 1].inside = kTopRow * ((1u << rows) - 1) & inColumns;
    }
  }
}

template <uint32_t kGroups>
void tJ2kCodingPasses<kGroups>::CopyValues(uint32_t* to) const {
  for (uint32_t s = 0; s < stripes; ++s) {
    UntangleStripe(to + s * 4 * kWidest, &values[s * 4 * kWidest], groupsAcross * 16, kWidest);
  }
}

/** The samples with a significant one right above or below. */
template <uint32_t kGroups>
[[gnu::always_inline]] inline uint64_t tJ2kCodingPasses<kGroups>::Vertical(
    const tGroup* group) const {
  const uint64_t here = group->significant;
  const uint64_t above = (group - kGroupStep)->significant;
  const uint64_t below = (group + kGroupStep)->significant & seenFromAbove;
  return (here << 1 & ~kTopRow) | (here >> 1 & ~kBottomRow) | (above >> 3 & kTopRow) |
         (below << 3 & kBottomRow);
}

/** The samples with a significant neighbour. */
template <uint32_t kGroups>
[[gnu::always_inline]] inline uint64_t tJ2kCodingPasses<kGroups>::Around(
    const tGroup* group) const {
  const uint64_t upright = Vertical(group);
  const uint64_t here = upright | group->significant;
  const uint64_t left = Vertical(group - 1) | (group - 1)->significant;
  const uint64_t right = Vertical(group + 1) | (group + 1)->significant;
  return upright | here << 4 | here >> 4 | left >> 60 | right << 60;
}

template <uint32_t kGroups>
template <class tDecoder>
[[gnu::always_inline]] inline void tJ2kCodingPasses<kGroups>::BecomeSignificant(
    tDecoder& in, uint64_t* column, uint32_t row, uint32_t& value) const {
  uint64_t negative;
  if constexpr (tDecoder::kIsRaw) {
    negative = in.Decode(0);
  } else {
    const uint64_t around = *column >> (3 * row);
    const uint8_t context = kSignContexts[(around & 0xAA) | (around >> (kNegative + 1) & 0x55)];
    negative = in.Decode(context & ~kFlipSign) ^ (context / kFlipSign);
  }
  value = static_cast<uint32_t>(negative << 31) | 3u << (plane - 1);

  // All three stripes are told: where the sample is out of sight, the mark falls on bits that mean
  // nothing, which is cheaper than to ask.
  const uint64_t mark = (1 | negative << kNegative) << (3 * row + 3);
  const auto tell = [](uint64_t* to, uint64_t placed) {
    to[-1] |= placed << 2;
    to[0] |= placed << 1;
    to[1] |= placed;
  };
  tell(column, mark);
  tell(column + kColumnStep, mark >> kBitsOfStripe);
  tell(column - kColumnStep, mark << kBitsOfStripe & seenFromAbove);
}

template <uint32_t kGroups>
template <class tDecoder>
void tJ2kCodingPasses<kGroups>::PropagateSignificance(tDecoder& decoder) {
  J2kOnThisProcessor([&]() J2K_INLINE {
    tDecoder in = decoder;
    for (uint32_t s = 0; s < stripes; ++s) {
      tGroup* group = &groups[(s + 1) * kGroupStep + 1];
      uint64_t* column = &columns[(s + 1) * kColumnStep + 1];
      uint32_t* value = &values[s * 4 * kWidest];
      for (uint32_t g = 0; g < groupsAcross; ++g, ++group, column += 16, value += 64) {
        uint64_t significant = group->significant;
        uint64_t members = Around(group) & ~significant & group->inside;
        uint64_t coded = members;
        for (; members; members &= members - 1) {
          const auto i = static_cast<uint32_t>(std::countr_zero(members));
          uint64_t* const word = column + i / 4;
          if (!in.Decode(zeroContexts[*word >> (3 * (i % 4)) & 0x1FF])) continue;
          BecomeSignificant(in, word, i % 4, value[i]);
          significant |= uint64_t{1} << i;
          const uint64_t later = kLater[i % 4] << i & ~significant & group->inside;
          members |= later;
          coded |= later;
        }
        group->significant = significant;
        group->coded = coded;
      }
    }
    decoder = in;
  });
}

template <uint32_t kGroups>
template <class tDecoder>
void tJ2kCodingPasses<kGroups>::RefineMagnitudes(tDecoder& decoder) {
  J2kOnThisProcessor([&]() J2K_INLINE {
    tDecoder in = decoder;
    const uint32_t half = 1u << (plane - 1);
    for (uint32_t s = 0; s < stripes; ++s) {
      tGroup* group = &groups[(s + 1) * kGroupStep + 1];
      uint32_t* value = &values[s * 4 * kWidest];
      for (uint32_t g = 0; g < groupsAcross; ++g, ++group, value += 64) {
        uint64_t members = group->significant & ~group->coded;
        if (!members) continue;
        const uint64_t refined = group->refined;
        const uint64_t around = Around(group) | refined;
        group->refined |= members;
        for (; members; members &= members - 1) {
          const auto i = static_cast<uint32_t>(std::countr_zero(members));
          const auto context = static_cast<uint32_t>((around >> i & 1) + (refined >> i & 1));
          const uint32_t bit = in.Decode(kRefinementContext + context);
          // The half that stood for the unknown rest becomes this bit and the next half.
          value[i] += bit ? half : 0 - half;
        }
      }
    }
    decoder = in;
  });
}

template <uint32_t kGroups>
void tJ2kCodingPasses<kGroups>::CleanUp(tJ2kMqDecoder& decoder) {
  J2kOnThisProcessor([&]() J2K_INLINE {
    tJ2kMqDecoder in = decoder;
    for (uint32_t s = 0; s < stripes; ++s) {
      tGroup* group = &groups[(s + 1) * kGroupStep + 1];
      uint64_t* column = &columns[(s + 1) * kColumnStep + 1];
      uint32_t* value = &values[s * 4 * kWidest];
      for (uint32_t g = 0; g < groupsAcross; ++g, ++group, column += 16, value += 64) {
        uint64_t significant = group->significant;
        uint64_t members = group->inside & ~significant & ~group->coded;
        group->coded = 0;
        if (!members) continue;
        // Columns in the middle of nothing, marked at their first sample: one decision tells that
        // all four stay as they are.
        uint64_t quiet = members & ~Around(group);
        quiet &= quiet >> 1;
        quiet &= quiet >> 2 & kTopRow;
        while (members) {
          auto i = static_cast<uint32_t>(std::countr_zero(members));
          uint64_t* const word = column + i / 4;
          if (quiet >> i & 1) {
            // Often so are the next ones; then they are told together.
            const uint64_t end = (~quiet & kTopRow) >> i;
            const auto length = static_cast<uint32_t>(end ? std::countr_zero(end) : 64 - i);
            if (length > 4 && in.TakeZeros(kRunContext, length / 4)) {
              members &= length + i == 64 ? (uint64_t{1} << i) - 1 : ~uint64_t{0} << (i + length);
              continue;
            }
            if (!in.DecodeExpected(kRunContext)) {
              members &= ~(uint64_t{0xF} << i);
              continue;
            }
            uint32_t row = in.Decode(kUniformContext) << 1;
            row |= in.Decode(kUniformContext);
            members &= ~(((uint64_t{2} << row) - 1) << i);
            i += row;
          } else {
            members &= members - 1;
            if (!in.Decode(zeroContexts[*word >> (3 * (i % 4)) & 0x1FF])) continue;
          }
          BecomeSignificant(in, word, i % 4, value[i]);
          significant |= uint64_t{1} << i;
          quiet &= ~(uint64_t{0x10} << (i & ~3u));
        }
        group->significant = significant;
      }
    }
    decoder = in;
  });
  --plane;
}

template class tJ2kCodingPasses<4>;
template class tJ2kCodingPasses<64>;

#define PASSES_WITH(kGroups, tDecoder)                                       \
  template void tJ2kCodingPasses<kGroups>::PropagateSignificance(tDecoder&); \
  template void tJ2kCodingPasses<kGroups>::RefineMagnitudes(tDecoder&);
PASSES_WITH(4, tJ2kMqDecoder)
PASSES_WITH(4, tJ2kRawDecoder)
PASSES_WITH(64, tJ2kMqDecoder)
PASSES_WITH(64, tJ2kRawDecoder)
