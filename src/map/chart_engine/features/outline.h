#pragma once

#include <vector>

#include "map/chart_engine/features/feature_walk.h"

namespace chart {

/** The shape of a line or an area, in pixels. One of these serves many features in turn. */
class tOutline {
 public:
  struct tEdge {
    /** It is the first of a ring, or of a line. */
    bool begins;
    /** It bounds the area, but its line is the neighbour's or is no real one. */
    bool unlined;
    size_t first, count;
  };

  tOutline(tChartBytes& bytes, const tLens& lens, tPace& pace)
      : references(bytes, 0), steps(bytes, 0), bytes(bytes), lens(lens), pace(pace) {}

  /** False when not all of it could be read: part of an area would fill the wrong places. */
  [[nodiscard]] bool Read(const tFeature& feature);

  /** Whether its edges join up to rings. A damaged step makes a fill run out across the map. */
  bool IsClosed() const;

  std::span<const tEdge> Edges() const { return edges; }
  /** At least one, and no two in a row are the same. */
  std::span<const tPoint> Points(const tEdge& edge) const {
    return std::span(points).subspan(edge.first, edge.count);
  }

 private:
  bool ReadEdge(uint32_t position);

  tCursor references, steps;
  tChartBytes& bytes;
  const tLens& lens;
  tPace& pace;
  std::vector<tEdge> edges;
  std::vector<tPoint> points;
};

}  // namespace chart
