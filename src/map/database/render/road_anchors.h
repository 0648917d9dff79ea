#pragma once

#include <vector>

#include "map/database/render/block_transform.h"

/** Finds the places for the shields and names of roads, about half a screen apart. */
class tRoadAnchors {
 public:
  struct tAnchor {
    tScreenPoint pixel;
    /** Along the road, upright. */
    int angle;
  };

  /** `carry` goes on from road to road, so that a street of many short pieces gets its name too. */
  tRoadAnchors(const tViewTransform& view, int shift, double& carry)
      : view(view), shift(shift), spacing(std::max(view.screenSize.x / 2, 1)), carry(carry) {}

  /** Pieces shorter than `shortest` pixels have too rough a direction for a label. */
  void BeginRoad(int shortest);
  void Add(const tPathPiece& piece, bool isVisible);
  const std::vector<tAnchor>& Anchors() const { return anchors; }

 private:
  const tViewTransform& view;
  const int shift;
  const int spacing;
  double& carry;
  int shortestPiece = 0;
  std::vector<tAnchor> anchors;
};
