#pragma once

#include <array>
#include <vector>

#include "core/kernel_lock.h"
#include "map/database/at5/record.h"

/** How the house numbers go on along a street from a vertex (search/house_numbers.h). */
struct tAT5AddressInstruction {
  int vertex = 0;
  std::uint8_t kind = 0;
  /** Segments that it covers. */
  std::uint8_t runLength = 0;
  /** Kinds 1, 2, 3 and 8 have four, kinds 4 to 7 two. */
  std::array<std::int32_t, 4> values = {};
};

/** The points of a feature, or one line or ring of it. What vertices carry besides their place is
 *  there for all of them or for none. */
struct tAT5VertexBlock : tAT5Record {
  enum tField : std::uint32_t {
    kValue = 0x2,
    kAngle = 0x4,
    kPriority = 0x8,
    kAddresses = 0x20,
    kMode = 0x40,
  };
  /** Local figures keep their size in pixels; their first step leads from the anchor to the figure. */
  enum tMode : std::uint8_t { kOnMap, kLocal, kLocalTurning };

  /** Metres in a unit. */
  std::uint16_t scale = 0;
  std::uint8_t mode = kOnMap;

  /** In units: the first from the origin of the map, the others from the one before. On a line, a
   *  step (0, 0) lifts the pen for the step that follows. */
  std::vector<tMercatorPoint> points;
  std::vector<float> values;
  std::vector<std::int8_t> angles;
  std::vector<std::uint8_t> priorities;
  std::vector<tAT5AddressInstruction> addresses;

  int Count() const { return static_cast<int>(points.size()); }
  /** Where vertex i lies, given where the one before it does. */
  tMercatorPoint Advance(const tMercatorPoint& previous, int i) const;
  tMercatorPoint Start() const { return points.empty() ? tMercatorPoint() : Advance({}, 0); }
  /** Calls take(vertex at its end, from, to) for the segments of a line on which the pen is down. */
  void ForEachSegment(auto take) const {
    tMercatorPoint from = Start();
    for (int i = 1; i < Count(); ++i) {
      KernelSafePoint();
      const tMercatorPoint to = Advance(from, i);
      const bool isLifted = i > 1 && points[i - 1] == tMercatorPoint();
      if (!isLifted && points[i] != tMercatorPoint()) take(i, from, to);
      from = to;
    }
  }
  /** kAT5NoValue without one. */
  float Value(int i) const;
  int Angle(int i) const { return i < std::ssize(angles) ? angles[i] : 0; }

  /** As a template: no vertices, only what they will be read by. */
  void Read(tAT5Reader& in, std::uint32_t flags);
  void ReadVertices(tAT5Reader& in, int count);
  /** The template at first, from then on a count and vertices. */
  void ReadBlock(tAT5Reader& in);

 private:
  void ReadExtras(tAT5Reader& in, int i, int& segmentsLeft);
};
