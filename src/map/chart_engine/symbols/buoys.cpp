#include "map/chart_engine/symbols/paints.h"

namespace chart {
namespace {

enum tBuoyShape { kConical = 1, kCan, kSpherical, kPillar, kSpar, kBarrel, kSuperBuoy, kIceBuoy };

/** Its paints follow each shape's plain drawing. An ice buoy is drawn as a spar. */
tSymbol Buoy(int shape, tPaint paint) {
  constexpr tSymbol kPlainBuoys[] = {{},
                                     kNearConicalBuoy,
                                     kNearCanBuoy,
                                     kNearSphericalBuoy,
                                     kNearPillarBuoy,
                                     kNearSparBuoy,
                                     kNearBarrelBuoy,
                                     kNearSuperBuoy,
                                     kNearSparBuoy};
  return kPlainBuoys[shape] + paint;
}

/** Barrels and super-buoys are drawn in single colours only. */
bool HasBands(int shape) { return kConical <= shape && shape <= kSpar; }

/** With a mark on top. There is no plain one. */
tSymbol InstallationBuoy(int shape, tPaint paint) {
  const tSymbol red = shape == kCan      ? kNearInstallationCanBuoy
                      : shape == kBarrel ? kNearInstallationBarrelBuoy
                                         : kNearInstallationSuperBuoy;
  return tSymbol(red + (paint - kPaintRed));
}

tSymbol CardinalBuoy(const tAid& buoy) {
  const int shape = buoy.buoyShape;
  const bool exactly = shape <= kCan || (shape == kSpherical && buoy.quadrant != 4);
  const auto paint = QuadrantPaint(buoy, exactly);
  if (paint && HasBands(shape)) return Buoy(shape, *paint);
  return Buoy(kPillar, CardinalPaint(buoy.colours).value_or(kPlain));
}

/** A can never looks like a cone, which marks the other side. */
tSymbol LateralBuoy(const tAid& buoy) {
  const int shape = buoy.buoyShape;
  const bool isKnown = kConical <= shape && shape <= kIceBuoy;
  auto paint = SinglePaint(buoy.colours);
  if (!paint && (HasBands(shape) || !isKnown)) paint = LateralPaint(buoy.colours);
  return Buoy(isKnown ? shape : kConical, paint.value_or(kPlain));
}

tSymbol SpecialBuoy(const tAid& buoy) {
  const auto paint = SinglePaint(buoy.colours);
  if (kConical <= buoy.buoyShape && buoy.buoyShape <= kSuperBuoy)
    return paint ? Buoy(buoy.buoyShape, *paint) : Buoy(kSpherical, kPlain);
  return buoy.colours.size() == 1 ? Buoy(kSpar, paint.value_or(kPlain)) : Buoy(kSpherical, kPlain);
}

tSymbol ByShape(const tAid& buoy) {
  const int shape = buoy.buoyShape;
  if (buoy.colours.empty() && kConical <= shape && shape <= kIceBuoy) return Buoy(shape, kPlain);
  const auto banded = [&](bool coloursAgree, tPaint paint) {
    return Buoy(coloursAgree && HasBands(shape) ? shape : kPillar, paint);
  };
  switch (buoy.objectClass) {
    case tClass::CardinalBuoy:
      return CardinalBuoy(buoy);
    case tClass::InstallationBuoy:
      if (const auto paint = SinglePaint(buoy.colours)) return InstallationBuoy(shape, *paint);
      return InstallationBuoy(kSuperBuoy, kPaintBlack);
    case tClass::DangerBuoy:
      return banded(buoy.colours.starts_with("BRB"), kIsolatedDanger);
    case tClass::SafeWaterBuoy:
      return banded(IsRedAndWhite(buoy.colours), kSafeWater);
    case tClass::LateralBuoy:
      return LateralBuoy(buoy);
    default:
      return SpecialBuoy(buoy);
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

}  // namespace

tSymbol BuoySymbol(const tAid& buoy, const tSymbolStyle& style) {
  // Without a topmark only its colours tell the side of a cardinal mark.
  if (style.shapes || buoy.objectClass == tClass::CardinalBuoy)
    return NearOrFar(ByShape(buoy), style);

  // The diamond has one size, and these paints.
  constexpr tPaint kPaints[] = {kPlain,       kPaintRed,      kPaintGreen,     kPaintYellow,
                                kRedGreenRed, kGreenRedGreen, kIsolatedDanger, kSafeWater,
                                kRedGreen,    kGreenRed};
  return tSymbol(kNearCategoryBuoy + (std::ranges::find(kPaints, MeaningPaint(buoy)) - kPaints));
}

tSymbol MooringSymbol(const tAid& mooring, bool isBuoy, const tSymbolStyle& style) {
  const int shape = mooring.buoyShape;
  const auto paint = SinglePaint(std::string_view(mooring.colours).substr(0, 1));
  const bool drawn = isBuoy && paint && (shape == kCan || shape == kBarrel || shape == kSuperBuoy);
  return NearOrFar(
      drawn ? InstallationBuoy(shape, *paint) : InstallationBuoy(kSuperBuoy, kPaintBlack), style);
}

}  // namespace chart
