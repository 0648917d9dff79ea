#pragma once

#include "codec/jpeg2000/image.h"
#include "codec/jpeg2000/tag_tree.h"

/** One tile while it is decoded: the rectangles into which its samples fall, and for each
 *  code-block where its bytes lie. The lists are flat; the records point into them by index. */

constexpr uint32_t kJ2kNone = 0xFFFFFFFF;

/** What one packet adds to a code-block. */
struct tJ2kChunk {
  uint32_t position;
  uint32_t length;
  uint32_t next;
  uint32_t passes;
};

struct tJ2kCodeBlock {
  uint32_t firstChunk = kJ2kNone;
  uint32_t lastChunk = kJ2kNone;
  uint16_t passes = 0;
  uint8_t planes = 0;  // coded bit-planes
  uint8_t lengthBits = 3;
  bool included = false;
};

enum tJ2kOrientation : uint8_t { kLL, kHL, kLH, kHH };

struct tJ2kBand {
  tJ2kOrientation orientation = kLL;
  tJ2kRect area;
  int32_t planes = 0;       // that a coefficient may have
  float step = 1;           // of the quantisation
  tJ2kRect grid;            // the code-blocks, counted in blocks from the band's origin
  uint32_t firstBlock = 0;  // row by row over the whole band
};

struct tJ2kResolution {
  tJ2kRect area;
  uint8_t ppx = 0, ppy = 0;  // exponents of the precinct size
  uint8_t xcb = 0, ycb = 0;  // exponents of the code-block size here
  tJ2kRect precincts;        // counted in precincts from the origin
  uint32_t firstPrecinct = 0;
  uint8_t bandCount = 0;
  std::array<tJ2kBand, 3> bands;
};

struct tJ2kPrecinct {
  uint16_t component;
  uint8_t resolution;
  uint16_t nextLayer;
  uint64_t x, y;  // where the position progressions meet it on the reference grid
  struct tPart {
    tJ2kRect blocks;  // of the band's grid
    uint32_t inclusionNodes, planeNodes;
  };
  std::array<tPart, 3> parts;  // one for each band
};

struct tJ2kTileComponent {
  tJ2kRect area;
  uint32_t firstResolution;
  uint8_t keptLevels;  // less than all when the picture is reduced
};

struct tJ2kTile {
  /** Lays out the tile's bands, precincts and code-blocks, all still empty. Of each component
   *  `discard` levels are left out in the end. */
  tJ2kTile(tJ2kMemory& memory, const tJ2kImage& image, const tJ2kTileCoding& coding, uint32_t index,
           uint32_t discard);

  tJ2kTileCoding coding;
  tJ2kRect area;
  tJ2kVector<tJ2kTileComponent> components;
  tJ2kVector<tJ2kResolution> resolutions;
  tJ2kVector<tJ2kPrecinct> precincts;
  tJ2kVector<tJ2kCodeBlock> blocks;
  tJ2kVector<tJ2kTagTree::tNode> nodes;
  tJ2kVector<tJ2kChunk> chunks;

 private:
  void AddResolution(const tJ2kComponent& info, const tJ2kComponentCoding& style,
                     uint32_t component, uint32_t r);
  void AddPrecincts(const tJ2kComponent& info, const tJ2kComponentCoding& style, uint32_t component,
                    uint32_t r, tJ2kResolution& resolution);
};
