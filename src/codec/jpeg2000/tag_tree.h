#pragma once

#include <array>

#include "codec/jpeg2000/bit_reader.h"

/** A quadtree of minima over a grid of values, of which a packet header tells just as much as the
 *  decoder needs to know. The nodes belong to the caller, leaves first. */
class tJ2kTagTree {
 public:
  struct tNode {
    uint32_t atLeast = 0;
    bool known = false;
  };

  tJ2kTagTree() = default;
  tJ2kTagTree(uint32_t width, uint32_t height) : width(width) {
    uint32_t offset = 0;
    while (true) {
      offsets[levels++] = offset;
      offset += width * height;
      if (width <= 1 && height <= 1) break;
      width = (width + 1) / 2;
      height = (height + 1) / 2;
    }
    nodeCount = offset;
  }

  uint32_t NodeCount() const { return nodeCount; }

  /** Reads on until the leaf's value is known or is at least `limit`; tells whether it is below. */
  bool IsBelow(uint32_t limit, uint32_t x, uint32_t y, tNode* nodes, tJ2kBitReader& reader) const {
    uint32_t atLeast = 0;
    for (uint32_t level = levels; level-- > 0;) {
      const uint32_t across = (width + (1u << level) - 1) >> level;
      tNode& node = nodes[offsets[level] + (y >> level) * across + (x >> level)];
      if (node.atLeast < atLeast) node.atLeast = atLeast;
      while (!node.known && node.atLeast < limit) {
        if (reader.Bit()) {
          node.known = true;
        } else {
          ++node.atLeast;
        }
      }
      atLeast = node.atLeast;
      if (!node.known) return false;
    }
    return atLeast < limit;
  }

 private:
  uint32_t width = 0;
  uint32_t nodeCount = 0;
  uint32_t levels = 0;
  std::array<uint32_t, 32> offsets{};
};
