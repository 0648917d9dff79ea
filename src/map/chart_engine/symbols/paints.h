#pragma once

#include <algorithm>
#include <optional>
#include <string_view>

#include "map/chart_engine/symbols/aid.h"
#include "map/chart_engine/symbols/drawings.h"

/** What the rules for marks share. */
namespace chart {

/** The drawings of one shape follow one another in these colours. */
enum tPaint {
  kPlain,
  kPaintRed,
  kPaintGreen,
  kPaintYellow,
  kPaintBlack,
  kPaintOrange,
  kPaintGrey,
  kRedGreenRed,
  kGreenRedGreen,
  kNorth,
  kSouth,
  kEast,
  kWest,
  kIsolatedDanger,
  kSafeWater,
  kRedGreen,
  kGreenRed,
};

/** The symbol of a drawing that comes in all of them. */
constexpr tSymbol operator+(tSymbol plain, tPaint paint) { return tSymbol(int{plain} + paint); }

/** The paint that is exactly these colours, if it is one of those asked for. */
inline std::optional<tPaint> PaintAmong(std::string_view colours,
                                        std::initializer_list<tPaint> some) {
  constexpr std::string_view kColours[] = {"",    "R",   "G",   "Y",  "B",  "O",
                                           "A",   "RGR", "GRG", "BY", "YB", "BYB",
                                           "YBY", "BRB", "RW",  "RG", "GR"};
  const auto paint = std::ranges::find(some, colours, [&](tPaint p) { return kColours[p]; });
  return paint == some.end() ? std::nullopt : std::optional(*paint);
}

inline std::optional<tPaint> SinglePaint(std::string_view colours) {
  return PaintAmong(colours,
                    {kPaintRed, kPaintGreen, kPaintYellow, kPaintBlack, kPaintOrange, kPaintGrey});
}

inline std::optional<tPaint> LateralPaint(std::string_view colours) {
  return PaintAmong(colours,
                    {kPaintRed, kRedGreen, kRedGreenRed, kPaintGreen, kGreenRed, kGreenRedGreen});
}

inline std::optional<tPaint> CardinalPaint(std::string_view colours) {
  return PaintAmong(colours, {kNorth, kEast, kSouth, kWest});
}

/** That of the mark's quadrant, if its colours begin as they should; `exactly` when no more may
 *  follow. */
inline std::optional<tPaint> QuadrantPaint(const tAid& mark, bool exactly) {
  constexpr tPaint kPaints[] = {kNorth, kEast, kSouth, kWest};
  if (mark.quadrant < 1 || mark.quadrant > 4) return {};
  const size_t bands = exactly ? mark.colours.size() : mark.quadrant % 2 ? 2 : 3;
  return PaintAmong(std::string_view(mark.colours).substr(0, bands), {kPaints[mark.quadrant - 1]});
}

inline bool IsRedAndWhite(std::string_view colours) {
  return colours.starts_with("RW") || colours.starts_with("WR");
}

/** A near symbol, or its small form. The small ones are in the same order, but some are missing: what both
 *  have begins at these. */
inline tSymbol NearOrFar(tSymbol near, const tSymbolStyle& style) {
  constexpr std::pair<tSymbol, tSymbol> kRuns[] = {
      {kNearBeacon, kFarBeacon},
      {kNearBeaconTower, kFarBeaconTower},
      {kNearCairn, kFarCairn},
      {kNearLightFloat, kFarLightFloat},
      {kNearTopmarkConeUp, kFarTopmarkConeUp},
      {kDangersNearObstruction, kDangersFarObstruction},
      {kDangersNearRock, kDangersFarRock},
  };
  if (style.near) return near;
  const auto& [first, far] =
      *std::prev(std::ranges::upper_bound(kRuns, near, {}, &std::pair<tSymbol, tSymbol>::first));
  return tSymbol(far + near - first);
}

tSymbol BuoySymbol(const tAid& buoy, const tSymbolStyle& style);
tSymbol BeaconSymbol(const tAid& beacon, const tSymbolStyle& style);

}  // namespace chart
