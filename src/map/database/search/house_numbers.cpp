#include "map/database/search/house_numbers.h"

#include <algorithm>
#include <cmath>

#include "core/geo/rounding.h"

namespace {

enum tKind {
  kBothSides = 1,
  kRightParity,
  kLeftParity,
  kLeftLonger,
  kLeftFirst,
  kRightLonger,
  kRightFirst,
  kNoParity,
};

tStreetCustoms gUsualCustoms;
tStreetCustoms* gCustoms = &gUsualCustoms;

}  // namespace

void tAddressRange::Step(const tAT5AddressInstruction& instruction) {
  const int kind = instruction.kind;
  const auto& values = instruction.values;
  // As the search for addresses has it: odd and even numbers mix only where the kind says so.
  left = {left.start + left.step, 0, kind != kRightParity && kind != kNoParity};
  right = {right.start + right.step, 0, kind != kLeftParity && kind != kNoParity};
  if (kind == 0 || kind > kNoParity) {
    left = right = {};
  } else if (kind < kLeftLonger || kind == kNoParity) {
    left.start += values[0], left.step = values[1];
    right.start += values[2], right.step = values[3];
  } else {
    // One run of numbers, which goes from side to side.
    tSide& first = kind <= kLeftFirst ? left : right;
    tSide& second = kind <= kLeftFirst ? right : left;
    const int next = values[1] >= 0 ? 1 : -1;
    first.start += values[0];
    second.start = first.start + next;
    // It ends on the side that it began on, or on the other one.
    const bool isLonger = kind == kLeftLonger || kind == kRightLonger;
    first.step = isLonger ? values[1] : values[1] - next;
    second.step = isLonger ? values[1] - 2 * next : first.step;
  }
}

std::optional<std::int64_t> InterpolateHouseNumber(const tAT5VertexBlock& road, int vertex,
                                                   const tMercatorPoint& point) {
  tAddressRange range;
  int first = 0, last = road.Count();
  for (const tAT5AddressInstruction& instruction : road.addresses) {
    if (instruction.vertex >= vertex) {
      last = instruction.vertex;
      break;
    }
    range.Step(instruction);
    first = instruction.vertex;
  }

  double length = 0, along = 0;
  const tAddressRange::tSide* side = nullptr;
  road.ForEachSegment([&](int end, const tMercatorPoint& from, const tMercatorPoint& to) {
    if (end <= first || end > last) return;
    const double x = DifferenceX(from.x, to.x), y = DifferenceY(from.y, to.y);
    if (!side && end >= vertex) {
      const double toX = DifferenceX(from.x, point.x), toY = DifferenceY(from.y, point.y);
      side = x * toY - y * toX > 0 ? &range.left : &range.right;
      along = length + std::round(std::hypot(toX, toY));
    }
    length += std::hypot(x, y);
  });
  if (!side || length == 0 || (side->start <= 1 && side->step == 0)) return std::nullopt;
  const std::int64_t number =
      RoundToInt64(std::min(along / length, 1.0) * side->step + side->start);
  return side->keepsParity ? (number & ~1) | (side->start & 1) : number;
}

tStreetCustoms& StreetCustoms() { return *gCustoms; }
void SetStreetCustoms(tStreetCustoms* customs) { gCustoms = customs ? customs : &gUsualCustoms; }
