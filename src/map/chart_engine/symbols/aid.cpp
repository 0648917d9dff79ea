#include "map/chart_engine/symbols/aid.h"

#include "map/chart_engine/symbols/paints.h"

namespace chart {
namespace {

std::optional<tSymbol> TopmarkSymbol(const tAid& topmark, const tSymbolStyle& style) {
  // Those of cardinal and isolated danger marks tell the meaning, and are drawn in both styles.
  constexpr struct {
    int shape;
    tSymbol symbol;
    bool tellsMeaning;
    tSymbol red = {}, green = {};
  } kTopmarks[] = {
      {1, kNearTopmarkConeUp, false, kNearTopmarkRedCone, kNearTopmarkGreenCone},
      {2, kNearTopmarkConeDown, false},
      {3, kNearTopmarkSphere, false, kNearTopmarkRedSphere},
      {4, kNearTopmarkSpheres, true},
      {5, kNearTopmarkCylinder, false, kNearTopmarkRedCylinder, kNearTopmarkGreenCylinder},
      {6, kNearTopmarkBoard, false},
      {7, kNearTopmarkCross, false},
      {10, kNearTopmarkConesPointToPoint, true},  // west
      {11, kNearTopmarkConesBaseToBase, true},    // east
      {13, kNearTopmarkConesUp, true},            // north
      {14, kNearTopmarkConesDown, true},          // south
  };
  for (const auto& row : kTopmarks) {
    if (row.shape != topmark.topmarkShape || !(style.shapes || row.tellsMeaning)) continue;
    const tSymbol painted = topmark.colours.starts_with('R')   ? row.red
                            : topmark.colours.starts_with('G') ? row.green
                                                               : tSymbol{};
    return NearOrFar(painted ? painted : row.symbol, style);
  }
  return {};
}

}  // namespace

tAid tAid::Of(tClass objectClass, tAttributes& attributes) {
  constexpr std::string_view kLetters = "?WBRG?YAO??O";
  constexpr size_t kMostColours = 15;
  tAid aid{.objectClass = objectClass,
           .buoyShape = attributes.Choice(tAttribute::BuoyShape),
           .beaconShape = attributes.Choice(tAttribute::BeaconShape),
           .quadrant = attributes.Choice(tAttribute::Quadrant),
           .markingSystem = attributes.Choice(tAttribute::MarkingSystem),
           .topmarkShape = attributes.Choice(tAttribute::TopmarkShape),
           .radarKind = attributes.Choice(tAttribute::RadarStationKind)};
  for (const uint8_t colour : attributes.Choices(tAttribute::Colour)) {
    if (aid.colours.size() < kMostColours)
      aid.colours += kLetters[colour < kLetters.size() ? colour : 0];
  }
  return aid;
}

std::optional<tSymbol> AidSymbol(const tAid& aid, const tSymbolStyle& style) {
  constexpr int kTriangleUp = 24, kTriangleDown = 25;
  if (aid.IsBuoy()) return BuoySymbol(aid, style);
  if (aid.IsBeacon()) return BeaconSymbol(aid, style);
  switch (aid.objectClass) {
    case tClass::Topmark:
      return TopmarkSymbol(aid, style);
    case tClass::Daymark:
      return aid.topmarkShape == kTriangleUp     ? kNearDaymarkPointUp
             : aid.topmarkShape == kTriangleDown ? kNearDaymarkPointDown
                                                 : kNearSquareDaymark;
    case tClass::FogSignal:
      return kNearFogSignal;
    case tClass::LightFloat:
      return NearOrFar(kNearLightFloat, style);
    case tClass::LightVessel:
      return NearOrFar(kNearLightVessel, style);
    case tClass::RadarLine:
      return {};
    case tClass::RadarReflector:
      return kNearRadarReflector;
    case tClass::RadarStation:
      return aid.radarKind == 1   ? kNearRadarStation
             : aid.radarKind == 2 ? kNearRadioStation
                                  : kGeneralPlace;
    case tClass::RadioStation:
      return kNearRadioStation;
    case tClass::RadarTransponder:
      return kNearRadarTransponder;
    case tClass::RetroReflector:
      return kNearRetroReflector;
    default:
      return kGeneralPosition;
  }
}

bool CarriesLights(const tAid& aid, const tSymbolStyle& style) {
  if (style.shapes) return aid.IsBuoy() || aid.IsBeacon();
  return aid.IsBuoy() && aid.objectClass != tClass::CardinalBuoy;
}

tSymbol LightSymbol(const tAid& light, int kind, bool carried, const tSymbolStyle& style) {
  constexpr int kFloodLight = 8, kStripLight = 9, kSpotlight = 11;
  if (!carried && (kind == kFloodLight || kind == kSpotlight)) return kLightsFloodLight;
  if (!carried && kind == kStripLight) return kLightsStripLight;
  // Each comes for any other colour, then red, green and yellow.
  const tSymbol first = style.shapes ? (carried ? kLightsFlareOther : kLightsLightOther)
                                     : (carried ? kLightsLightedBuoyOther : kLightsFlareOther);
  const auto paint = PaintAmong(std::string_view(light.colours).substr(0, 1),
                                {kPaintRed, kPaintGreen, kPaintYellow});
  return first + paint.value_or(kPlain);
}

}  // namespace chart
