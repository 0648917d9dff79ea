#include "map/chart_engine/features/outline.h"

namespace chart {
namespace {

constexpr uint32_t kGoesOn = 1u << 31, kReversed = 1u << 30;
constexpr uint8_t kEnd = 0x00, kPointFollows = 0x88, kBothFollow = 0x89;
constexpr int kByteFollows = -8;
/** Several times what a map may have in one area: more is damage, and must not eat the memory. */
constexpr size_t kMostPoints = 1 << 18;

int HighNibble(uint8_t code) { return static_cast<int8_t>(code) >> 4; }

}  // namespace

bool tOutline::Read(const tFeature& feature) {
  edges.clear();
  points.clear();
  if (!references || !steps) references = steps = tCursor(bytes, 0);
  references.Seek(feature.edges);
  for (uint32_t i = 0; i < feature.edgeCount; ++i) {
    const uint32_t reference = references.U32();
    const size_t first = points.size();
    if (!references || !ReadEdge(reference % kReversed)) return false;
    edges.push_back({i == 0 || !(reference & kGoesOn), (reference & kReversed) != 0, first,
                     points.size() - first});
  }
  return true;
}

bool tOutline::ReadEdge(uint32_t position) {
  tPoint at = steps.Seek(position).ShortPoint();
  tPoint last = lens.FromUnits(at);
  points.push_back(last);
  for (uint8_t code; points.size() < kMostPoints && (code = steps.U8()) != kEnd;) {
    if (code == kPointFollows) {
      at = steps.ShortPoint();
    } else {
      const int x = HighNibble(code), y = HighNibble(static_cast<uint8_t>(code << 4));
      at.x = static_cast<uint16_t>(at.x + (x == kByteFollows ? steps.I8() : x));
      at.y =
          static_cast<uint16_t>(at.y + (y == kByteFollows || code == kBothFollow ? steps.I8() : y));
    }
    const tPoint pixel = lens.FromUnits(at);
    if (pixel != last) points.push_back(last = pixel);
  }
  return steps && pace.GoOn(steps.Position() - position) && points.size() < kMostPoints;
}

}  // namespace chart
