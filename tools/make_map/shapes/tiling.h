#pragma once

#include <functional>

#include "make_map/shapes/cutting.h"
#include "make_map/writer/map.h"

namespace mapmaker {

/** One level of detail of a map: a box cut into blocks, into which things are put piece by piece.
 *  Sizes are map metres and multiples of the resolution; what is added is in its units. */
class tTiling {
 public:
  /** The blocks begin at the box's south-west corner; what lies outside the box is cut off. */
  tTiling(const tBox& box, tPoint blockSize, int metresPerUnit = 1);

  void AddPoint(int definition, tPointRecord point);
  void AddArea(int definition, tAreaRecord area);
  /** Lines without names or heights: one record in each block. */
  void AddLines(int definition, tPaths lines);
  void AddRoad(int definition, const tRoadRecord& road);

  /** The pieces of all roads. They stay where they are until more is added. */
  std::vector<tRoadRecord*> Roads(int definition);

  /** Moves the blocks into sections like `model` of at most so many columns and rows. Overlays
   *  that would be empty are left out; other sections still bring their land. */
  void MoveInto(tMap& map, const tSection& model, tPoint mostBlocks = {INT16_MAX, INT16_MAX});

 private:
  using tTakePiece = std::function<void(tBlock& block, const tBox& border, tPaths piece)>;

  void Cut(tPaths paths, tFigure figure, const tTakePiece& take);
  /** `cells` counts columns and rows, its far corner not included. */
  void CutAmong(tBox cells, tPaths paths, tFigure figure, const tTakePiece& take);
  tPoint CornerOf(int column, int row) const;

  int metresPerUnit;
  tBox box;  // these two in units
  tPoint blockSize;
  int columns, rows;
  std::map<tPoint, tBlock> blocks;  // by column and row
};

}  // namespace mapmaker
