#pragma once

#include <span>

#include "codec/jpeg2000/failure.h"
#include "codec/jpeg2000/tile.h"

/** Walks a tile's packets in the order of its progression, over as many tile-parts as they take,
 *  and notes for each code-block where its bytes lie. */
class tJ2kPacketReader {
 public:
  tJ2kPacketReader(tJ2kMemory& memory, tJ2kStream& stream, tJ2kTile& tile, const tJ2kAbort& abort);

  /** Takes over the changes of progression that a tile-part's header has announced, or one order
   *  for all packets when there are none. To be called before each tile-part is read. */
  void Follow(const tJ2kTileCoding& coding);

  /** Headers that were packed together, apart from their packets. They may run ahead of the
   *  tile-part that they came with. */
  void AddPackedHeaders(std::span<const uint8_t> headers);

  /** Reads the packets between `position` and `end`; an end of 0 means up to the end of the
   *  codestream. */
  void ReadTilePart(uint32_t position, uint32_t end);

  /** Whether there are packets that no tile-part has brought. */
  bool MissesPackets();
  /** Whether every precinct has got the same layers, and at least one. */
  bool HasWholeLayers() const;

 private:
  tJ2kVolume WholeTile() const;
  void StartVolume();
  bool NextPacket();
  void ReadPacket(tJ2kPrecinct& precinct, tJ2kBitReader& header, uint32_t& body);
  void ReadBlocks(tJ2kPrecinct& precinct, tJ2kBitReader& header);
  void ReadContribution(tJ2kCodeBlock& block, const tJ2kComponentCoding& coding,
                        tJ2kBitReader& header);

  tJ2kStream& stream;
  tJ2kTile& tile;
  const tJ2kAbort& abort;
  tJ2kVector<tJ2kVolume> volumes;
  uint32_t volume = 0;
  std::size_t followed = 0;
  bool followsTile = false;  // rather than the main header

  // The precincts of the running volume in its order. Runs of them are taken layer by layer: all
  // of them, those of one resolution or each by itself, as the progression wants.
  tJ2kVector<uint32_t> order;
  uint32_t endLayer = 0;
  uint32_t runStart = 0, runEnd = 0;
  uint32_t layer = 0;
  uint32_t at = 0;

  bool isPacked = false;
  tJ2kVector<uint8_t> packed;
  uint32_t packedAt = 0;
};

/** The passes of a code-block that come in one codeword segment with pass `pass`, from it on. */
uint32_t J2kPassesInSegment(const tJ2kBlockStyle& style, uint32_t pass);
