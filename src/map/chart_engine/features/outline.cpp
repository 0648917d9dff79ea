#include "map/chart_engine/features/outline.h"

namespace chart {
namespace {

constexpr uint32_t kGoesOn = 1u << 31, kReversed = 1u << 30;
constexpr uint8_t kEnd = 0x00, kPointFollows = 0x88, kBothFollow = 0x89;
constexpr int kByteFollows = -8;
/** Several times what a map may have in one area: more is damage, and must not eat the memory. */
constexpr size_t kMostPoints = 1 << 18;

int HighNibble(uint8_t code) { return static_cast<int8_t>(code) >> 4; }

/** Turns units into pixels where they stand, leaves out repeats, and tells how many remain. */
size_t ToPixels(std::span<tPoint> points, const tLens lens) {
  tPoint last = points[0] = lens.FromUnits(points[0]);
  size_t count = 1;
  for (const tPoint units : points.subspan(1)) {
    // Whether a step leaves its pixel can't be foreseen: a branch on it costs a tenth of a picture.
    const tPoint pixel = points[count] = lens.FromUnits(units);
    count += ((pixel.x ^ last.x) | (pixel.y ^ last.y)) != 0;
    last = pixel;
  }
  return count;
}

}  // namespace

bool tOutline::Read(const tFeature& feature) {
  edges.clear();
  points.clear();
  if (!references || !steps) references = steps = tCursor(bytes, 0);
  references.Seek(feature.edges);
  for (uint32_t i = 0; i < feature.edgeCount; ++i) {
    const uint32_t reference = references.U32();
    const size_t first = points.size();
    if (!references || !ReadEdge(reference % kReversed)) {
      pace.NoteLoss();
      return false;
    }
    edges.push_back({i == 0 || !(reference & kGoesOn), (reference & kReversed) != 0, first,
                     points.size() - first});
  }
  return true;
}

bool tOutline::IsClosed() const {
  tPoint loose;  // ends that meet cancel out
  for (const tEdge& edge : edges) {
    for (const tPoint end : {Points(edge).front(), Points(edge).back()})
      loose = {loose.x ^ end.x, loose.y ^ end.y};
  }
  return loose == tPoint{};
}

bool tOutline::ReadEdge(uint32_t position) {
  tPoint at = steps.Seek(position).ShortPoint();
  const size_t first = points.size();
  points.push_back(at);
  for (uint8_t code; points.size() < kMostPoints && (code = steps.U8()) != kEnd;) {
    if (code == kPointFollows) {
      at = steps.ShortPoint();
    } else {
      const int x = HighNibble(code), y = HighNibble(static_cast<uint8_t>(code << 4));
      at.x = static_cast<uint16_t>(at.x + (x == kByteFollows ? steps.I8() : x));
      at.y =
          static_cast<uint16_t>(at.y + (y == kByteFollows || code == kBothFollow ? steps.I8() : y));
    }
    points.push_back(at);
  }
  if (!steps || points.size() >= kMostPoints) return false;
  points.resize(first + ToPixels(std::span(points).subspan(first), lens));
  return pace.GoOn(steps.Position() - position);
}

}  // namespace chart
