#include "map/chart_engine/symbols/paints.h"

namespace chart {
namespace {

enum tBeaconShape { kStake = 1, kTower = 3, kLattice = 4, kPile = 5, kCairn = 6, kBuoyant = 7 };

/** The plain one is black. */
tSymbol Post(std::optional<tPaint> paint, const tSymbolStyle& style) {
  return NearOrFar(tSymbol(kNearBeacon + (paint.value_or(kPaintBlack) - kPaintRed)), style);
}

std::optional<tPaint> SpecialPaint(const tAid& beacon) {
  return PaintAmong(beacon.colours, {kPaintYellow, kPaintGrey, kPaintOrange});
}

tSymbol ByShape(const tAid& beacon, const tSymbolStyle& style) {
  constexpr std::pair<int, tSymbol> kUnpainted[] = {{kStake, kNearStake},
                                                    {kTower, kNearBeaconTower},
                                                    {kLattice, kNearLatticeBeacon},
                                                    {kCairn, kNearCairn}};
  for (const auto& [shape, symbol] : kUnpainted) {
    if (beacon.colours.empty() && beacon.beaconShape == shape) return NearOrFar(symbol, style);
  }
  switch (beacon.objectClass) {
    case tClass::CardinalBeacon: {
      const auto paint = QuadrantPaint(beacon, false);
      const bool isPost = beacon.beaconShape == kPile || beacon.beaconShape == kBuoyant;
      return Post(paint && isPost ? paint : CardinalPaint(beacon.colours), style);
    }
    case tClass::DangerBeacon:
      return Post(kIsolatedDanger, style);
    case tClass::SafeWaterBeacon:
      return Post(kSafeWater, style);
    case tClass::LateralBeacon:
      return Post(LateralPaint(beacon.colours), style);
    default:
      return Post(SpecialPaint(beacon), style);
  }
}

tSymbol LateralByMeaning(const tAid& beacon, const tSymbolStyle& style) {
  constexpr int kRegionA = 1, kRegionB = 2;
  const bool hasRegion = beacon.markingSystem == kRegionA || beacon.markingSystem == kRegionB;
  if (!LateralPaint(beacon.colours)) return Post({}, {.near = style.near || hasRegion});
  const bool red = beacon.colours.front() == 'R';
  if (!hasRegion) return Post(red ? kPaintRed : kPaintGreen, style);
  if (beacon.markingSystem == kRegionA) return red ? kNearRedSquare : kNearGreenTriangle;
  return red ? kNearRedTriangle : kNearGreenSquare;
}

}  // namespace

tSymbol BeaconSymbol(const tAid& beacon, const tSymbolStyle& style) {
  // Without a topmark only its colours tell the side of a cardinal mark.
  if (style.shapes || beacon.objectClass == tClass::CardinalBeacon) return ByShape(beacon, style);
  switch (beacon.objectClass) {
    case tClass::DangerBeacon:
      return Post(beacon.colours.starts_with("BRB") ? kIsolatedDanger : kPaintBlack, style);
    case tClass::SafeWaterBeacon:
      return Post(IsRedAndWhite(beacon.colours) ? kSafeWater : kPaintBlack, style);
    case tClass::SpecialBeacon:
      return Post(SpecialPaint(beacon), style);
    case tClass::LateralBeacon:
      return LateralByMeaning(beacon, style);
    default:
      return Post({}, style);
  }
}

}  // namespace chart
