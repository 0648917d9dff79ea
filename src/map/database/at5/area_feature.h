#pragma once

#include <span>
#include <vector>

#include "map/database/at5/styles.h"
#include "map/database/at5/vertex_block.h"

/** An area of any number of rings, or plain lines: its style tells which. */
struct tAT5AreaFeature : tAT5Record {
  enum tField : std::uint32_t {
    kName = 0x1,
    kStyles = 0x2,
    kParts = 0x4,
    kValue = 0x8,
    kPlace = 0x10,
  };

  tString name;
  tAT5Styles<tAT5FillStyle> styles;
  /** What all parts are read by. */
  tAT5VertexBlock partTemplate;
  float value = kAT5NoValue;
  std::int32_t place = 0;
  /** For who only draws. */
  bool skipsName = false;

  std::span<const tAT5VertexBlock> Parts() const { return {parts.data(), partCount}; }

  void Read(tAT5Reader& in, std::uint32_t flags);

 private:
  void ReadParts(tAT5Reader& in);

  std::vector<tAT5VertexBlock> parts;  // never shrinks: the next feature uses their memory
  std::size_t partCount = 0;
};
