#pragma once

#include "codec/jpeg2000/mq_decoder.h"
#include "codec/jpeg2000/stream.h"
#include "codec/jpeg2000/tile.h"

/** Turns the bytes of a code-block into coefficients. One decoder serves all blocks of a tile, one
 *  after the other.
 *
 *  A block is worked on in stripes of 4 rows. Sets of samples are bit masks over 16 columns of a
 *  stripe, so that each pass steps from one of its samples to the next without looking at the
 *  others; what lies around a sample is kept ready in one word for each column. */
class tJ2kBlockDecoder {
 public:
  /** The sign in bit 31, the magnitude below, of which bit 0 is one half. */
  using tValue = uint32_t;

  tJ2kBlockDecoder(tJ2kMemory& memory, tJ2kStream& stream)
      : stream(stream), groups(&memory), columns(&memory), values(&memory), bytes(&memory) {}

  /** `block` must have passes. The values stand row by row, `Stride()` apart, and hold until the
   *  next call. */
  tValue* Decode(const tJ2kTile& tile, const tJ2kCodeBlock& block, uint32_t width, uint32_t height,
                 tJ2kOrientation orientation, const tJ2kBlockStyle& style);
  uint32_t Stride() const { return stride; }
  /** Whether bytes of any block were missing in the input. */
  bool WasCut() const { return wasCut; }

 private:
  /** Sample (column c, row r) of 16 x 4 is bit 4c + r. */
  struct tGroup {
    uint64_t inside, significant, coded, refined;
  };

  void Clear(uint32_t width, uint32_t height);
  bool GatherSegment(const tJ2kTile& tile, uint32_t& chunk, uint32_t passes);
  uint64_t Vertical(const tGroup* group) const;
  uint64_t Around(const tGroup* group) const;
  template <class tDecoder>
  void BecomeSignificant(tDecoder& in, uint64_t* column, uint32_t row, tValue* value);
  template <class tDecoder>
  void PropagateSignificance(tDecoder& in);
  template <class tDecoder>
  void RefineMagnitudes(tDecoder& in);
  void CleanUp(tJ2kMqDecoder& in);

  tJ2kStream& stream;
  tJ2kVector<tGroup> groups;     // with a border all around
  tJ2kVector<uint64_t> columns;  // likewise
  tJ2kVector<tValue> values;
  tJ2kVector<uint8_t> bytes;

  const uint8_t* zeroContexts = nullptr;
  uint32_t groupsAcross = 0;
  uint32_t stripes = 0;
  uint32_t stride = 0;
  uint32_t plane = 0;
  bool causal = false;
  bool wasCut = false;
};
