#include "ui/toolkit/bar.h"

#include <algorithm>

void tBar::SetRange(int from, int to) {
  min = std::min(from, to);
  max = std::max(from, to);
  SetValue(value);
}

void tBar::SetValue(int to) { value = std::clamp(to, min, max); }

bool tBar::MoveBy(int steps) {
  const int was = value;
  SetValue(value + steps * step);
  return value != was;
}

int tBar::WayTo(int level, int pixels) const {
  return max > min ? static_cast<int>(std::int64_t{pixels} * (level - min) / (max - min)) : 0;
}
