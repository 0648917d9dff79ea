#pragma once

#include <vector>

#include "map/database/search/house_numbers.h"

/** A part of a road along which the house numbers of each side run evenly. */
struct tHouseStretch {
  struct tSegment {
    tMercatorPoint from, to;
    double length;
  };
  struct tSpot {
    /** 20 and 2 metres on the ground from the middle of the road. */
    tMercatorPoint house, kerb;
  };

  const tAddressRange::tSide& Side(bool isLeft) const { return isLeft ? range.left : range.right; }
  /** Of a number that the side has. */
  tSpot SpotOf(std::int64_t number, bool isLeft) const;

  tAddressRange range;
  /** At least one. */
  std::vector<tSegment> segments;
};

/** Up to where the road's numbers make no sense any more. */
std::vector<tHouseStretch> HouseStretchesOf(const tAT5VertexBlock& road);
