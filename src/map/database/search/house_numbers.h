#pragma once

#include <optional>

#include "map/database/at5/vertex_block.h"

/** The house numbers along a stretch of a street. Each stretch is told by how it differs from the one
 *  before, so they are stepped through from the road's first vertex. */
struct tAddressRange {
  struct tSide {
    std::int64_t start = 0, step = 0;
    /** It has only odd numbers or only even ones. */
    bool keepsParity = false;
  };
  tSide left, right;

  /** To the next stretch. */
  void Step(const tAT5AddressInstruction& instruction);
};

/** Beside the segment of a road that ends at `vertex`, on the side where `point` lies. Nothing where
 *  there are no houses. */
std::optional<std::int64_t> InterpolateHouseNumber(const tAT5VertexBlock& road, int vertex,
                                                   const tMercatorPoint& point);

/** What the map database asks of the search for addresses, which enters itself before the tasks
 *  start. The read lock is held. */
class tStreetCustoms {
 public:
  virtual ~tStreetCustoms() = default;
  virtual bool NumberFollowsStreet(const tString& /*street*/) { return false; }
};
tStreetCustoms& StreetCustoms();
/** Null puts the quiet one back. */
void SetStreetCustoms(tStreetCustoms* customs);
