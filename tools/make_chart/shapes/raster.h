#pragma once

#include "make_chart/source/chart.h"

namespace chartmaker {

/** The units and the levels of a map. */
class tRaster {
 public:
  explicit tRaster(const tMap& map);

  const tBox& Bounds() const { return bounds; }
  /** Units along each side. */
  int Size() const { return size; }
  int TopLevel() const { return topLevel; }
  double MetresPerPixel(int level) const { return double(bounds.Height()) / size * (1 << level); }
  /** The last level that is as large as a feature's SCAMIN asks. */
  int HighestLevel(const tFeature& feature) const;
  /** From where on a danger is a symbol: 0 for a point, and for an outline the first level at which it is
   *  smaller than that. */
  int SymbolLevel(const tFeature& feature) const;

  tPoint ToUnits(tPoint metres) const;
  /** A line or an area in units: what lies on the map of it, and has not shrunk to nothing. */
  tPaths ToUnits(const tFeature& feature) const;

 private:
  double GroundMetresPerPixel(int level) const;

  tBox bounds;
  int size = 512;
  int topLevel = 0;
};

}  // namespace chartmaker
