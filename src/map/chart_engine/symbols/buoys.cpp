#include "map/chart_engine/symbols/paints.h"

namespace chart {
namespace {

enum tBuoyShape { kConical = 1, kCan, kSpherical, kPillar, kSpar, kBarrel, kSuperBuoy, kIceBuoy };

/** The near code of each shape's plain drawing; its paints follow. An ice buoy is drawn as a spar. */
constexpr int kPlainCodes[] = {0, 60, 37, 94, 77, 111, 24, 128, 111};
constexpr int kFarCodesLess = 4;

int Code(int shape, tPaint paint) { return kPlainCodes[shape] + paint; }

/** Barrels and super-buoys are drawn in single colours only. */
bool HasBands(int shape) { return kConical <= shape && shape <= kSpar; }

/** With a mark on top. There is no plain one. */
int InstallationCode(int shape, tPaint paint) {
  return (shape == kCan ? 54 : shape == kBarrel ? 31 : 135) + paint - kPaintRed;
}

int CardinalCode(const tAid& buoy) {
  const int shape = buoy.buoyShape;
  const bool exactly = shape <= kCan || (shape == kSpherical && buoy.quadrant != 4);
  const auto paint = QuadrantPaint(buoy, exactly);
  if (paint && HasBands(shape)) return Code(shape, *paint);
  return Code(kPillar, CardinalPaint(buoy.colours).value_or(kPlain));
}

int SpecialCode(const tAid& buoy) {
  const auto paint = SinglePaint(buoy.colours);
  if (kConical <= buoy.buoyShape && buoy.buoyShape <= kSuperBuoy)
    return paint ? Code(buoy.buoyShape, *paint) : Code(kSpherical, kPlain);
  return buoy.colours.size() == 1 ? Code(kSpar, paint.value_or(kPlain)) : Code(kSpherical, kPlain);
}

int ShapeCode(const tAid& buoy) {
  const int shape = buoy.buoyShape;
  if (buoy.colours.empty() && kConical <= shape && shape <= kIceBuoy) return Code(shape, kPlain);
  const auto banded = [&](bool coloursAgree, tPaint paint) {
    return Code(coloursAgree && HasBands(shape) ? shape : kPillar, paint);
  };
  switch (buoy.objectClass) {
    case tClass::CardinalBuoy:
      return CardinalCode(buoy);
    case tClass::InstallationBuoy:
      if (const auto paint = SinglePaint(buoy.colours)) return InstallationCode(shape, *paint);
      return InstallationCode(kSuperBuoy, kPaintBlack);
    case tClass::DangerBuoy:
      return banded(buoy.colours.starts_with("BRB"), kIsolatedDanger);
    case tClass::SafeWaterBuoy:
      return banded(IsRedAndWhite(buoy.colours), kSafeWater);
    case tClass::LateralBuoy:
      if (const auto paint = LateralPaint(buoy.colours))
        return Code(HasBands(shape) ? shape : kConical, *paint);
      return Code(kConical, kPlain);
    default:
      return SpecialCode(buoy);
  }
}

tPaint MeaningPaint(const tAid& buoy) {
  switch (buoy.objectClass) {
    case tClass::InstallationBuoy:
      return PaintAmong(buoy.colours, {kPaintRed, kPaintGreen}).value_or(kPlain);
    case tClass::DangerBuoy:
      return kIsolatedDanger;
    case tClass::LateralBuoy:
      return LateralPaint(buoy.colours).value_or(kPlain);
    case tClass::SafeWaterBuoy:
      return kSafeWater;
    default:
      return buoy.colours == "Y"              ? kPaintYellow
             : buoy.colours.starts_with("RG") ? kRedGreen
                                              : kPlain;
  }
}

tSymbol ByShape(int code, const tSymbolStyle& style) {
  return NearOrFar(code, code - kFarCodesLess, style);
}

}  // namespace

tSymbol BuoySymbol(const tAid& buoy, const tSymbolStyle& style) {
  if (style.shapes) return ByShape(ShapeCode(buoy), style);
  if (buoy.objectClass == tClass::CardinalBuoy) return ByShape(Code(kPillar, kPaintBlack), style);

  // The diamond has one size, and these paints.
  constexpr int kDiamond = 141;
  constexpr tPaint kPaints[] = {kPlain,       kPaintRed,      kPaintGreen,     kPaintYellow,
                                kRedGreenRed, kGreenRedGreen, kIsolatedDanger, kSafeWater,
                                kRedGreen,    kGreenRed};
  return {kNearAids, kDiamond + int(std::ranges::find(kPaints, MeaningPaint(buoy)) - kPaints)};
}

tSymbol MooringSymbol(const tAid& mooring, bool isBuoy, const tSymbolStyle& style) {
  const int shape = mooring.buoyShape;
  const auto paint = SinglePaint(std::string_view(mooring.colours).substr(0, 1));
  const bool drawn = isBuoy && paint && (shape == kCan || shape == kBarrel || shape == kSuperBuoy);
  return ByShape(
      drawn ? InstallationCode(shape, *paint) : InstallationCode(kSuperBuoy, kPaintBlack), style);
}

}  // namespace chart
