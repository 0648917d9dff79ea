#pragma once

#include "map/chart_engine/features/layer.h"

namespace chart {

struct tFeature {
  tClass objectClass{};
  uint8_t lowestLevel = 0;
  uint8_t highestLevel = 0;
  /** Another aid at the same place follows. */
  bool moreHere = false;
  /** Of a point, in metres. */
  tPoint place;
  /** Of a sounding, in its layer's unit. */
  std::optional<double> depth;
  /** Round a line or an area, and perhaps round its neighbours too; in units. */
  tBox box;

  /** Where tAttributes and tOutline find theirs. */
  uint32_t attributes = 0;
  uint32_t attributeBytes = 0;
  uint32_t edges = 0;
  uint32_t edgeCount = 0;
};

/** Goes through the features of a layer that may be seen through a lens. */
class tFeatureWalk {
 public:
  /** `reach`: the pixels that a feature may lie outside the surface. */
  tFeatureWalk(tChartBytes& bytes, const tLayer& layer, const tLens& lens, int reach, tPace& pace);

  /** Good until the next call. Null after the last, and at any damage: then ask no more. */
  const tFeature* Next();

 private:
  enum class tPart : uint8_t;
  struct tLayout;
  static const tLayout* LayoutOf(int recordType);

  /** Reads some parts into the feature; false when they say that it is not to be seen. */
  bool Read(std::span<const tPart> parts);
  bool Read(tPart part);
  uint32_t ReadList(uint32_t& position, uint32_t itemSize);

  tCursor in;
  const uint32_t fileSize;
  tPace& pace;
  const tBox metres, units;
  const std::optional<int> level;

  tRecord record;
  /** What each feature has of its own while the cursor is in a record of several. */
  std::span<const tPart> entry;
  tPoint base;
  tFeature feature;
};

}  // namespace chart
