#include "codec/jpeg2000/block_decoder.h"

#include <algorithm>

#include "codec/jpeg2000/packets.h"

namespace {

// A column's word has three bits for each row from the one above the stripe to the one below it:
// whether the left neighbour, the sample itself and the right neighbour are significant. Shifted by
// three for each row, its lowest nine bits are a sample and its neighbours. The upper half tells in
// the same places which of them are negative.
constexpr uint32_t kNegative = 32;
constexpr uint64_t kColumnAndNeighbours = 0x3FFFF;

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
      if (h == 2)
        label = 8;
      else if (h == 1)
        label = v ? 7 : d ? 6 : 5;
      else
        label = v ? 2 + v : std::min(d, 2u);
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
    if (flip) h = -h, v = -v;
    const int label = h ? 3 + v : v;
    contexts[i] = static_cast<uint8_t>((kSignContext + label) | (flip ? kFlipSign : 0));
  }
  return contexts;
}

constexpr std::array<uint8_t, 256> kSignContexts = MakeSignContexts();

}  // namespace

void tJ2kBlockDecoder::Clear(uint32_t width, uint32_t height) {
  groupsAcross = (width + 15) / 16;
  stripes = (height + 3) / 4;
  stride = groupsAcross * 16;
  groups.assign((groupsAcross + 2) * (stripes + 2), tGroup{});
  columns.assign((stride + 2) * (stripes + 2), 0);
  values.assign(stride * stripes * 4, 0);
  for (uint32_t s = 0; s < stripes; ++s) {
    const uint32_t rows = std::min(height - 4 * s, 4u);
    for (uint32_t g = 0; g < groupsAcross; ++g) {
      const uint32_t across = std::min(width - 16 * g, 16u);
      const uint64_t inColumns = across == 16 ? ~uint64_t{0} : (uint64_t{1} << 4 * across) - 1;
      groups[(s + 1) * (groupsAcross + 2) + g + 1].inside =
          kTopRow * ((1u << rows) - 1) & inColumns;
    }
  }
}

/** Puts the bytes of the codeword segment that holds the next passes in a row. False when some of
 *  them are missing. */
bool tJ2kBlockDecoder::GatherSegment(const tJ2kTile& tile, uint32_t& chunk, uint32_t passes) {
  std::size_t size = 0;
  bool whole = true;
  while (passes && chunk != kJ2kNone) {
    const tJ2kChunk& part = tile.chunks[chunk];
    // The input is read as far as it goes, so that no length in it decides how much memory is had.
    uint32_t position = part.position;
    for (uint32_t left = part.length; left;) {
      const uint32_t step = std::min(left, tJ2kStream::kPageSize);
      if (bytes.size() < size + step + 2) bytes.resize(2 * size + step + 2);
      const uint32_t got = stream.Read(position, step, bytes.data() + size);
      size += got;
      position += got;
      left -= got;
      if (got < step) {
        whole = false;
        break;
      }
    }
    passes -= std::min(passes, part.passes);
    chunk = part.next;
  }
  if (bytes.size() < size + 2) bytes.resize(size + 2);
  bytes[size] = bytes[size + 1] = 0xFF;
  return whole;
}

uint64_t tJ2kBlockDecoder::Vertical(const tGroup* group) const {
  const uint64_t here = group->significant;
  const uint64_t above = (group - groupsAcross - 2)->significant;
  const uint64_t below = causal ? 0 : (group + groupsAcross + 2)->significant;
  return (here << 1 & ~kTopRow) | (here >> 1 & ~kBottomRow) | (above >> 3 & kTopRow) |
         (below << 3 & kBottomRow);
}

/** The samples with a significant neighbour. */
uint64_t tJ2kBlockDecoder::Around(const tGroup* group) const {
  const uint64_t above = Vertical(group);
  const uint64_t here = above | group->significant;
  const uint64_t left = Vertical(group - 1) | (group - 1)->significant;
  const uint64_t right = Vertical(group + 1) | (group + 1)->significant;
  return above | here << 4 | here >> 4 | left >> 60 | right << 60;
}

template <class tDecoder>
[[gnu::always_inline]] inline void tJ2kBlockDecoder::BecomeSignificant(tDecoder& in,
                                                                       uint64_t* column,
                                                                       uint32_t row,
                                                                       tValue* value) {
  uint32_t negative;
  if constexpr (tDecoder::kIsRaw) {
    negative = in.Decode(0);
  } else {
    const uint64_t around = *column >> (3 * row);
    const uint8_t context = kSignContexts[(around & 0xAA) | (around >> (kNegative + 1) & 0x55)];
    negative = in.Decode(context & ~kFlipSign) ^ (context / kFlipSign);
  }
  *value = negative << 31 | 3u << (plane - 1);

  const uint64_t mark = 1 | uint64_t{negative} << kNegative;
  const auto tell = [mark](uint64_t* to, uint32_t atRow) {
    const uint64_t placed = mark << (3 * atRow);
    to[-1] |= placed << 2;
    to[0] |= placed << 1;
    to[1] |= placed;
  };
  tell(column, row + 1);
  if (row == 3) tell(column + stride + 2, 0);
  if (row == 0 && !causal) tell(column - stride - 2, 5);
}

template <class tDecoder>
void tJ2kBlockDecoder::PropagateSignificance(tDecoder& decoder) {
  tDecoder in = decoder;
  for (uint32_t s = 0; s < stripes; ++s) {
    tGroup* group = &groups[(s + 1) * (groupsAcross + 2) + 1];
    uint64_t* column = &columns[(s + 1) * (stride + 2) + 1];
    tValue* value = &values[s * 4 * stride];
    for (uint32_t g = 0; g < groupsAcross; ++g, ++group, column += 16, value += 16) {
      const uint64_t inside = group->inside;
      uint64_t significant = group->significant;
      uint64_t coded = 0;
      uint64_t members = Around(group) & ~significant & inside;
      while (members) {
        const auto i = static_cast<uint32_t>(std::countr_zero(members));
        const uint64_t sample = members & -members;
        members ^= sample;
        coded |= sample;
        const uint32_t row = i & 3;
        uint64_t* const word = column + (i >> 2);
        if (in.Decode(zeroContexts[*word >> (3 * row) & 0x1FF])) {
          BecomeSignificant(in, word, row, value + row * stride + (i >> 2));
          significant |= sample;
          members |= kLater[row] << i & ~significant & inside;
        }
      }
      group->significant = significant;
      group->coded = coded;
    }
  }
  decoder = in;
}

template <class tDecoder>
void tJ2kBlockDecoder::RefineMagnitudes(tDecoder& decoder) {
  tDecoder in = decoder;
  const uint32_t half = 1u << (plane - 1);
  for (uint32_t s = 0; s < stripes; ++s) {
    tGroup* group = &groups[(s + 1) * (groupsAcross + 2) + 1];
    tValue* value = &values[s * 4 * stride];
    for (uint32_t g = 0; g < groupsAcross; ++g, ++group, value += 16) {
      uint64_t members = group->significant & ~group->coded;
      if (!members) continue;
      const uint64_t refined = group->refined;
      const uint64_t around = Around(group) | refined;
      group->refined |= members;
      while (members) {
        const auto i = static_cast<uint32_t>(std::countr_zero(members));
        members &= members - 1;
        const uint32_t context = static_cast<uint32_t>((around >> i & 1) + (refined >> i & 1));
        const uint32_t bit = in.Decode(kRefinementContext + context);
        // The half that stood for the unknown rest becomes this bit and the next half.
        value[(i & 3) * stride + (i >> 2)] += bit ? half : 0 - half;
      }
    }
  }
  decoder = in;
}

void tJ2kBlockDecoder::CleanUp(tJ2kMqDecoder& decoder) {
  tJ2kMqDecoder in = decoder;
  for (uint32_t s = 0; s < stripes; ++s) {
    tGroup* group = &groups[(s + 1) * (groupsAcross + 2) + 1];
    uint64_t* column = &columns[(s + 1) * (stride + 2) + 1];
    tValue* value = &values[s * 4 * stride];
    for (uint32_t g = 0; g < groupsAcross; ++g, ++group, column += 16, value += 16) {
      uint64_t significant = group->significant;
      uint64_t members = group->inside & ~significant & ~group->coded;
      group->coded = 0;
      while (members) {
        auto i = static_cast<uint32_t>(std::countr_zero(members));
        uint64_t* const word = column + (i >> 2);
        // Four samples in the middle of nothing are told with one decision.
        if ((i & 3) == 0 && (members >> i & 0xF) == 0xF && !(*word & kColumnAndNeighbours)) {
          if (!in.Decode(kRunContext)) {
            members &= ~(uint64_t{0xF} << i);
            continue;
          }
          uint32_t row = in.Decode(kUniformContext) << 1;
          row |= in.Decode(kUniformContext);
          members &= ~(((uint64_t{2} << row) - 1) << i);
          i += row;
        } else {
          members &= members - 1;
          if (!in.Decode(zeroContexts[*word >> (3 * (i & 3)) & 0x1FF])) continue;
        }
        BecomeSignificant(in, word, i & 3, value + (i & 3) * stride + (i >> 2));
        significant |= uint64_t{1} << i;
      }
      group->significant = significant;
    }
  }
  decoder = in;
}

tJ2kBlockDecoder::tValue* tJ2kBlockDecoder::Decode(const tJ2kTile& tile, const tJ2kCodeBlock& block,
                                                   uint32_t width, uint32_t height,
                                                   tJ2kOrientation orientation,
                                                   const tJ2kBlockStyle& style) {
  Clear(width, height);
  zeroContexts = kZeroContextsOf[orientation].data();
  causal = style.causal;
  plane = block.planes;

  tJ2kProbabilities probabilities;
  uint32_t chunk = block.firstChunk;
  enum { kPropagate, kRefine, kClean } kind = kClean;
  bool whole = true;
  for (uint32_t pass = 0; pass < block.passes && plane > 0 && whole;) {
    const uint32_t count = std::min<uint32_t>(J2kPassesInSegment(style, pass), block.passes - pass);
    whole = GatherSegment(tile, chunk, count);
    tJ2kMqDecoder coded(bytes.data(), probabilities);
    tJ2kRawDecoder raw(bytes.data());
    const bool isRaw = style.bypass && pass >= 10 && kind != kClean;
    for (const uint32_t end = pass + count; pass < end && plane > 0; ++pass) {
      if (kind == kPropagate) {
        isRaw ? PropagateSignificance(raw) : PropagateSignificance(coded);
        kind = kRefine;
      } else if (kind == kRefine) {
        isRaw ? RefineMagnitudes(raw) : RefineMagnitudes(coded);
        kind = kClean;
      } else {
        CleanUp(coded);
        for (uint32_t i = 0; style.segmentation && i < 4; ++i) coded.Decode(kUniformContext);
        kind = kPropagate;
        --plane;
      }
      if (style.reset) probabilities.Reset();
      if (!whole && (isRaw ? raw.HasEnded() : coded.HasEnded())) break;
    }
  }
  wasCut |= !whole;
  return values.data();
}
