#pragma once

#include "codec/jpeg2000/mq_decoder.h"
#include "codec/jpeg2000/tile.h"

/** The samples of one code-block while it is decoded, and the three kinds of passes over them.
 *
 *  A block is worked on in stripes of 4 rows. Sets of samples are bit masks over groups of 16
 *  columns of a stripe, so that a pass steps from one of its samples to the next without looking at
 *  the others. What lies around a sample is kept ready in one word for each column.
 *
 *  `kGroups` is the widest block in groups: knowing the distance from stripe to stripe makes the
 *  passes faster. */
template <uint32_t kGroups>
class tJ2kCodingPasses {
 public:
  static constexpr uint32_t kWidest = kGroups * 16;

  explicit tJ2kCodingPasses(tJ2kMemory& memory)
      : groups(&memory), columns(&memory), values(&memory) {}

  /** `plane` is the highest one with a coded bit; causal blocks don't look into the next stripe. */
  void Start(uint32_t width, uint32_t height, tJ2kOrientation orientation, bool causal,
             uint32_t plane);

  template <class tDecoder>
  void PropagateSignificance(tDecoder& decoder);
  template <class tDecoder>
  void RefineMagnitudes(tDecoder& decoder);
  /** Ends the plane. */
  void CleanUp(tJ2kMqDecoder& decoder);

  uint32_t Plane() const { return plane; }

  /** Row by row, `kWidest` apart: the sign in bit 31, the magnitude below, of which bit 0 is one
   *  half. */
  void CopyValues(uint32_t* to) const;

 private:
  /** Sample (column c, row r) of 16 x 4 is bit 4c + r. */
  struct tGroup {
    uint64_t inside, significant, coded, refined;
  };
  static constexpr uint32_t kGroupStep = kGroups + 2;   // there is a border all around
  static constexpr uint32_t kColumnStep = kWidest + 2;  // likewise

  uint64_t Vertical(const tGroup* group) const;
  uint64_t Around(const tGroup* group) const;
  template <class tDecoder>
  void BecomeSignificant(tDecoder& in, uint64_t* column, uint32_t row, uint32_t& value) const;

  tJ2kVector<tGroup> groups;
  tJ2kVector<uint64_t> columns;
  tJ2kVector<uint32_t> values;  // in the order of the masks

  const uint8_t* zeroContexts = nullptr;
  uint32_t groupsAcross = 0;
  uint32_t stripes = 0;
  uint32_t plane = 0;
  uint64_t seenFromAbove = 0;  // all ones, or none when blocks are causal
};
