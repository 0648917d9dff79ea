#pragma once

#include <array>

#include "graphics/rect.h"

enum class tArrow { Up, Down, Left, Right };

/** The cursor's pixel under the arrow keys: the longer they are held, the faster it goes. */
class tMapCursor {
 public:
  /** True when it has come so near to the edge that the map must follow. */
  bool Move(tArrow arrow, const tRect& room);
  void Release(tArrow arrow);
  /** Another window has the keys, and hears of their release. */
  void ReleaseAll() { isHeld = {}, step = kFirstStep; }
  bool IsNearEdge(const tRect& room) const;

  tScreenPoint at;

 private:
  static constexpr int kFirstStep = 4, kLastStep = 40;  // quarters of a pixel

  int step = kFirstStep;
  std::array<bool, 4> isHeld{};
};
