#pragma once

#include "map/chart_engine/surface/surface.h"

namespace chart {

/** Finds the inside of an area of any number of rings, by the even-odd rule. Each edge flips one bit
 *  in each row of the surface that it crosses, so edges need neither be kept nor sorted, and what
 *  lies outside costs nothing. Areas that share an edge neither overlap nor leave a gap. */
class tAreaMask {
 public:
  explicit tAreaMask(tPoint size);

  /** Some edges of a ring, in any order and direction. */
  void Add(std::span<const tPoint> points);
  /** On a surface of the mask's size; as often as needed. */
  void Paint(tSurface& surface, tInk ink, std::optional<tTexture> texture = {}) const;
  void Clear();

 private:
  static constexpr int kBits = 64;

  void AddEdge(tPoint low, tPoint high);

  const tPoint size;
  /** A row has room for one bit behind its last pixel. */
  const int rowWords;
  std::vector<uint64_t> flips;
  /** Round all flips; empty while there are none. */
  int bottom, top, left, right;
};

/** A closed figure, such as the outline of a map. */
void FillPolygon(tSurface& surface, std::span<const tPoint> corners, tInk ink);

}  // namespace chart
