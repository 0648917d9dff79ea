#pragma once

#include <optional>
#include <vector>

#include "core/pace.h"
#include "map/chart_engine/catalogue/names.h"
#include "map/chart_engine/file/record.h"
#include "map/chart_engine/view/lens.h"

namespace chart {

/** Features of one group and shape in a map of an nv2 file. */
struct tLayer {
  uint8_t category = 0;
  /** For annotations the class of what they name. */
  uint16_t number = 0;
  uint32_t features = 0;
  /** Of its depths and heights; None in a group that has only metres. */
  tUnit unit = tUnit::None;
  /** The band of a layer of depth areas. */
  std::optional<int32_t> leastTenths, greatestTenths;

  /** Which of its attributes each feature of a class stores: the top bit is the first. */
  struct tStored {
    tClass objectClass;
    uint64_t attributes;
  };
  std::vector<tStored> stored;

  tGroup Group() const { return static_cast<tGroup>(category >> 2); }
  tShape Shape() const { return static_cast<tShape>(category & 3); }
  uint64_t StoredBy(tClass objectClass) const;
};

/** How far outside a surface a feature can lie and still leave a mark on it: a light's sectors. */
constexpr int kWidestReach = 150;

/** Those that the lens may see, in the order of drawing. The list ends at any damage. */
std::vector<tLayer> ReadLayers(tChartBytes& bytes, const tLens& lens, tPace& pace);

/** Where the shallowest four depth bands begin, in tenths of metres and from the last drawn. */
std::vector<int32_t> LastDepthBands(std::span<const tLayer> layers);

/** Leaves the cursor at the record that follows an index box, or, when the box is out of sight, at
 *  the one behind all that it encloses. */
void FollowIndexBox(tCursor& in, const tRecord& record, bool inMetres, const tBox& visible);

}  // namespace chart
