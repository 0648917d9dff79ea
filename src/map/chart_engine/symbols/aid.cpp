#include "map/chart_engine/symbols/aid.h"

#include "map/chart_engine/symbols/paints.h"

namespace chart {
namespace {

std::optional<tSymbol> TopmarkSymbol(const tAid& topmark, const tSymbolStyle& style) {
  constexpr int kFarCodesLess = 23;
  // Those of cardinal and isolated danger marks tell the meaning, and are drawn in both styles.
  constexpr struct {
    int shape, code;
    bool tellsMeaning;
    int red = 0, green = 0;
  } kTopmarks[] = {
      {1, 163, false, 176, 177},  // cone, point up
      {2, 164, false},            // cone, point down
      {3, 169, false, 178},       // sphere
      {4, 170, true},             // two spheres
      {5, 171, false, 174, 175},  // cylinder
      {6, 172, false},            // board
      {7, 173, false},            // cross
      {10, 168, true},            // west
      {11, 167, true},            // east
      {13, 165, true},            // north
      {14, 166, true},            // south
  };
  for (const auto& row : kTopmarks) {
    if (row.shape != topmark.topmarkShape || !(style.shapes || row.tellsMeaning)) continue;
    const int code = row.red && topmark.colours.starts_with('R')     ? row.red
                     : row.green && topmark.colours.starts_with('G') ? row.green
                                                                     : row.code;
    return NearOrFar(code, code - kFarCodesLess, style);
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
  constexpr tSymbol kRadioStation(kNearAids, 160);
  if (aid.IsBuoy()) return BuoySymbol(aid, style);
  if (aid.IsBeacon()) return BeaconSymbol(aid, style);
  switch (aid.objectClass) {
    case tClass::Topmark:
      return TopmarkSymbol(aid, style);
    case tClass::Daymark:
      return tSymbol(kNearAids, aid.topmarkShape == kTriangleUp     ? 154
                                : aid.topmarkShape == kTriangleDown ? 155
                                                                    : 153);
    case tClass::FogSignal:
      return tSymbol(kNearAids, 156);
    case tClass::LightFloat:
      return NearOrFar(157, 138, style);
    case tClass::LightVessel:
      return NearOrFar(158, 139, style);
    case tClass::RadarLine:
      return {};
    case tClass::RadarReflector:
      return tSymbol(kNearAids, 159);
    case tClass::RadarStation:
      return aid.radarKind == 1   ? tSymbol(kNearAids, 151)
             : aid.radarKind == 2 ? kRadioStation
                                  : tSymbol(kGeneral, 10);
    case tClass::RadioStation:
      return kRadioStation;
    case tClass::RadarTransponder:
      return tSymbol(kNearAids, 161);
    case tClass::RetroReflector:
      return tSymbol(kNearAids, 162);
    default:
      return tSymbol(kGeneral, 17);
  }
}

bool CarriesLights(const tAid& aid, const tSymbolStyle& style) {
  if (style.shapes) return aid.IsBuoy() || aid.IsBeacon();
  return aid.IsBuoy() && aid.objectClass != tClass::CardinalBuoy;
}

tSymbol LightSymbol(const tAid& light, int kind, bool carried, const tSymbolStyle& style) {
  constexpr int kFloodLight = 8, kStripLight = 9, kSpotlight = 11;
  // Each comes for any other colour, then red, green and yellow.
  constexpr int kFlare = 1, kStar = 5, kGlow = 10;
  if (!carried && (kind == kFloodLight || kind == kSpotlight)) return {kLights, 0};
  if (!carried && kind == kStripLight) return {kLights, 9};
  const int first = style.shapes ? (carried ? kFlare : kStar) : (carried ? kGlow : kFlare);
  const auto paint = PaintAmong(std::string_view(light.colours).substr(0, 1),
                                {kPaintRed, kPaintGreen, kPaintYellow});
  return {kLights, first + paint.value_or(kPlain)};
}

}  // namespace chart
