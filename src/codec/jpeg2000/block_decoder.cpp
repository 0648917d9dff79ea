#include "codec/jpeg2000/block_decoder.h"

#include <algorithm>

#include "codec/jpeg2000/packets.h"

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

template <class tPasses>
void tJ2kBlockDecoder::Decode(tPasses& passes, const tJ2kTile& tile, const tJ2kCodeBlock& block,
                              const tJ2kBlockStyle& style) {
  tJ2kProbabilities probabilities;
  uint32_t chunk = block.firstChunk;
  enum { kPropagate, kRefine, kClean } kind = kClean;
  bool whole = true;
  for (uint32_t pass = 0; pass < block.passes && passes.Plane() > 0 && whole;) {
    const uint32_t count = std::min<uint32_t>(J2kPassesInSegment(style, pass), block.passes - pass);
    whole = GatherSegment(tile, chunk, count);
    tJ2kMqDecoder coded(bytes.data(), probabilities);
    tJ2kRawDecoder raw(bytes.data());
    const bool isRaw = style.bypass && pass >= 10 && kind != kClean;
    for (const uint32_t end = pass + count; pass < end && passes.Plane() > 0; ++pass) {
      if (kind == kPropagate) {
        isRaw ? passes.PropagateSignificance(raw) : passes.PropagateSignificance(coded);
        kind = kRefine;
      } else if (kind == kRefine) {
        isRaw ? passes.RefineMagnitudes(raw) : passes.RefineMagnitudes(coded);
        kind = kClean;
      } else {
        passes.CleanUp(coded);
        for (uint32_t i = 0; style.segmentation && i < 4; ++i) coded.Decode(kUniformContext);
        kind = kPropagate;
      }
      if (style.reset) probabilities.Reset();
      if (!whole && (isRaw ? raw.HasEnded() : coded.HasEnded())) break;
    }
  }
  wasCut |= !whole;
}

tJ2kBlockDecoder::tValue* tJ2kBlockDecoder::Decode(const tJ2kTile& tile, const tJ2kCodeBlock& block,
                                                   uint32_t width, uint32_t height,
                                                   tJ2kOrientation orientation,
                                                   const tJ2kBlockStyle& style) {
  abort.Ask();
  const auto decode = [&](auto& passes) {
    stride = passes.kWidest;
    passes.Start(width, height, orientation, style.causal, block.planes);
    Decode(passes, tile, block, style);
    values.resize(std::max<std::size_t>(values.size(), stride * ((height + 3) / 4 * 4)));
    passes.CopyValues(values.data());
  };
  width <= usual.kWidest ? decode(usual) : decode(wide);
  return values.data();
}
