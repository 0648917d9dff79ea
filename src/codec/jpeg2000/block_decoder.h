#pragma once

#include "codec/jpeg2000/coding_passes.h"
#include "codec/jpeg2000/failure.h"
#include "codec/jpeg2000/stream.h"

/** Turns the bytes of code-blocks into coefficients, one block after the other. */
class tJ2kBlockDecoder {
 public:
  /** The sign in bit 31, the magnitude below, of which bit 0 is one half. */
  using tValue = uint32_t;

  tJ2kBlockDecoder(tJ2kMemory& memory, tJ2kStream& stream, const tJ2kAbort& abort)
      : stream(stream),
        abort(abort),
        usual(memory),
        wide(memory),
        values(&memory),
        bytes(&memory) {}

  /** `block` must have passes. The values stand row by row, `Stride()` apart, and hold until the
   *  next call. */
  tValue* Decode(const tJ2kTile& tile, const tJ2kCodeBlock& block, uint32_t width, uint32_t height,
                 tJ2kOrientation orientation, const tJ2kBlockStyle& style);
  uint32_t Stride() const { return stride; }
  /** Whether bytes of any block were missing in the input. */
  bool WasCut() const { return wasCut; }

 private:
  template <class tPasses>
  void Decode(tPasses& passes, const tJ2kTile& tile, const tJ2kCodeBlock& block,
              const tJ2kBlockStyle& style);
  bool GatherSegment(const tJ2kTile& tile, uint32_t& chunk, uint32_t passes);

  tJ2kStream& stream;
  const tJ2kAbort& abort;
  tJ2kCodingPasses<4> usual;
  tJ2kCodingPasses<64> wide;
  tJ2kVector<tValue> values;
  tJ2kVector<uint8_t> bytes;
  uint32_t stride = 0;
  bool wasCut = false;
};
