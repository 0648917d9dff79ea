#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "map/chart_engine/geo/mercator.h"

namespace chart {

/** The colours of an nv2 chart, named as they look by day. The host says what they are on the screen,
 *  where ink and paper, which are black and white, change places at night. What follows them does
 *  not: a band of black paint stays one, and a white light never looks like a red one. */
enum tColour : uint8_t {
  kBlack,
  kBrown,
  kDrying,
  kLand,
  kBlue,
  kMagenta,
  kShallow,
  kLightGrey,
  kGrey,
  kRed,
  kGreen,
  kYellow,
  kBrightBlue,
  kViolet,
  kMiddling,
  kWhite,
  kBlackPaint,
  kWhitePaint,
  kWhiteLight,
  kWhiteSector,
  /** Grey by day, and by night as bright as the coast: a boat can run onto a pier. */
  kPierLine,
  /** Where no map lies, on charts of both kinds. */
  kNoMap,
};

enum class tRasterOp : uint8_t { Replace, And, Or, Xor };

/** A colour, and how it meets what is there. */
struct tInk {
  uint8_t colour = kBlack;
  tRasterOp op = tRasterOp::Replace;

  constexpr tInk(uint8_t colour = kBlack, tRasterOp op = tRasterOp::Replace)
      : colour(colour), op(op) {}
  uint8_t On(uint8_t ground) const {
    switch (op) {
      case tRasterOp::And:
        return ground & colour;
      case tRasterOp::Or:
        return ground | colour;
      case tRasterOp::Xor:
        return ground ^ colour;
      default:
        return colour;
    }
  }
};

/** One picture of a pattern of assets/fills. */
struct tTexture {
  uint8_t pattern;
  uint8_t variant;

  bool operator==(const tTexture&) const = default;
};

/** A picture in 16 colours. Pixels count from the lower left corner, y upwards. Any coordinate will
 *  do: what lies outside is left out. */
class tSurface {
 public:
  explicit tSurface(tPoint size = {}, uint8_t colour = kWhite) { Reset(size, colour); }
  /** Keeps its memory when it can. */
  void Reset(tPoint size, uint8_t colour);

  tPoint Size() const { return size; }
  bool Contains(tPoint p) const { return p.x >= 0 && p.x < size.x && p.y >= 0 && p.y < size.y; }
  /** A byte for each pixel. */
  std::span<uint8_t> Row(int y) {
    return {&pixels[static_cast<size_t>(y) * size.x], size_t(size.x)};
  }
  std::span<const uint8_t> Row(int y) const { return const_cast<tSurface*>(this)->Row(y); }
  std::optional<uint8_t> At(tPoint p) const {
    return Contains(p) ? std::optional(Row(p.y)[p.x]) : std::nullopt;
  }

  void Plot(tPoint p, tInk ink) {
    if (!Contains(p)) return;
    uint8_t& pixel = Row(p.y)[p.x];
    pixel = ink.On(pixel);
  }
  /** From `left` up to but without `right`. A texture leaves the ground between its marks. */
  void FillSpan(int y, int left, int right, tInk ink, std::optional<tTexture> texture = {});
  void FillBox(const tBox& box, tInk ink);
  /** A box of another surface, with its lower left corner on `to`. */
  void Copy(const tSurface& source, const tBox& from, tPoint to, tRasterOp op = tRasterOp::Replace);

  /** Spreads a colour from the seed, never diagonally, up to pixels that have it. False when the
   *  shape was too intricate to finish. */
  bool Flood(tPoint seed, uint8_t colour);

 private:
  tPoint size;
  std::vector<uint8_t> pixels;
};

}  // namespace chart
