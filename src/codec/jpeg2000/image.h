#pragma once

#include <array>

#include "codec/jpeg2000/memory.h"
#include "codec/jpeg2000/rect.h"

/** What the header of a codestream says about the whole picture. */

constexpr uint32_t kJ2kMaxLevels = 32;
constexpr uint32_t kJ2kMaxSteps = 3 * kJ2kMaxLevels + 1;

struct tJ2kComponent {
  uint8_t depth = 0;  // bits, 1 to 32
  bool isSigned = false;
  uint8_t dx = 1, dy = 1;  // one sample for so many columns and rows of the reference grid
  tJ2kRect area;           // on its own grid
};

/** Later and more special segments win: each value remembers the rank of the one it came from. */
enum tJ2kRank : uint8_t { kUnset, kMainDefault, kMainComponent, kTileDefault, kTileComponent };

struct tJ2kBlockStyle {
  bool bypass = false;        // late significance and refinement passes are raw bits
  bool reset = false;         // fresh probabilities for every pass
  bool terminate = false;     // every pass is a codeword segment of its own
  bool causal = false;        // contexts don't look into the next stripe
  bool predictable = false;   // says how the encoder ended its segments; decoding is the same
  bool segmentation = false;  // a symbol of four bits ends each cleanup pass
};

/** How one component is coded, in the whole picture or in one tile. */
struct tJ2kComponentCoding {
  tJ2kRank styleRank = kUnset;
  uint8_t levels = 0;
  uint8_t xcb = 6, ycb = 6;  // exponents of the code-block size
  tJ2kBlockStyle blocks;
  bool reversible = false;
  std::array<uint8_t, kJ2kMaxLevels + 1> precincts{};  // exponents: x in the low nibble, y above

  tJ2kRank quantisationRank = kUnset;
  uint8_t quantisation = 0;  // 0 none, 1 derived from the first step, 2 a step for each band
  uint8_t guardBits = 0;
  std::array<uint16_t, kJ2kMaxSteps> steps{};  // exponent in the upper 5 bits, fraction below

  uint8_t roiShift = 0;
};

enum tJ2kProgression : uint8_t { kLrcp, kRlcp, kRpcl, kPcrl, kCprl, kProgressionCount };

/** A part of the packets, with the order in which they come. */
struct tJ2kVolume {
  uint8_t progression;
  uint32_t firstComponent, endComponent;
  uint32_t endLayer;
  uint32_t firstResolution, endResolution;
};

struct tJ2kTileCoding {
  explicit tJ2kTileCoding(tJ2kMemory& memory) : changes(&memory), components(&memory) {}

  tJ2kRank rank = kUnset;
  uint8_t progression = 0;
  uint16_t layers = 0;
  bool componentTransform = false;
  bool sop = false, eph = false;
  bool ownChanges = false;         // the tile's header gave them, not the main one
  tJ2kVector<tJ2kVolume> changes;  // of the progression; empty: all packets in one order
  tJ2kVector<tJ2kComponentCoding> components;
};

struct tJ2kStretch {
  static constexpr uint32_t kToEnd = 0xFFFFFFFF;  // a length: all that follows

  uint32_t position = 0;
  uint32_t length = 0;
};

struct tJ2kImage {
  explicit tJ2kImage(tJ2kMemory& memory)
      : components(&memory),
        coding(memory),
        packedHeaders(&memory),
        tilePartLengths(&memory),
        comments(&memory) {}

  tJ2kRect area;  // on the reference grid
  uint32_t tileX = 0, tileY = 0, tileWidth = 0, tileHeight = 0;
  uint32_t tilesAcross = 0, tilesDown = 0;
  tJ2kVector<tJ2kComponent> components;
  tJ2kTileCoding coding;

  tJ2kVector<tJ2kStretch> packedHeaders;  // by their number; length 0 where one is missing
  struct tTilePartLength {
    uint32_t tile, length;
  };
  tJ2kVector<tJ2kVector<tTilePartLength>> tilePartLengths;  // by the segment's number
  tJ2kVector<tJ2kStretch> comments;                         // from their registration value on
  uint32_t firstTilePart = 0;

  uint32_t TileCount() const { return tilesAcross * tilesDown; }
  tJ2kRect TileArea(uint32_t tile) const {
    const uint64_t x = tileX + uint64_t{tile % tilesAcross} * tileWidth;
    const uint64_t y = tileY + uint64_t{tile / tilesAcross} * tileHeight;
    const auto end = [](uint64_t value, uint32_t limit) {
      return static_cast<uint32_t>(std::min<uint64_t>(value, limit));
    };
    return {std::max(static_cast<uint32_t>(x), area.x0),
            std::max(static_cast<uint32_t>(y), area.y0), end(x + tileWidth, area.x1),
            end(y + tileHeight, area.y1)};
  }
};
