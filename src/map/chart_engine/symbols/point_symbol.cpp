#include "map/chart_engine/symbols/point_symbol.h"

#include <cmath>

#include "map/chart_engine/symbols/paints.h"

namespace chart {
namespace {

template <class tKey>
std::optional<tSymbol> LookUp(
    tKey key, std::initializer_list<std::pair<std::type_identity_t<tKey>, tSymbol>> table) {
  for (const auto& [known, symbol] : table) {
    if (known == key) return symbol;
  }
  return {};
}

/** The groups in which all features look the same. */
std::optional<tSymbol> SymbolOfGroup(tGroup group) {
  using enum tGroup;
  return LookUp(group, {{Anchorages, kGeneralAnchorage},
                        {Buildings, kGeneralBuilding},
                        {Collections, kGeneralPlace},
                        {Land, kGeneralLandRegion},
                        {Magnetism, kGeneralMagneticAnomaly},
                        {Manoeuvres, kGeneralPlace},
                        {Military, kGeneralMilitaryPractice},
                        {Offshore, kGeneralPlatform},
                        {Elevations, kGeneralPlace},
                        {Settlements, kGeneralPlace},
                        {Streams, kGeneralMovingWater},
                        {Transport, kGeneralPlace},
                        {Regions, kGeneralControlPoint},
                        {Vegetation, kGeneralPlace},
                        {Dumping, kGeneralDumpingGround},
                        {Waterways, kGeneralWaterwayMark}});
}

/** What a building is used for, as far as it has a symbol. */
enum class tUse { Other, Church, Temple, Mosque, Radio, Cooling };

tUse UseOf(tAttributes& attributes) {
  const int function = attributes.Choice(tAttribute::Function);
  const auto within = [&](int first, int last) { return first <= function && function <= last; };
  return within(20, 21)   ? tUse::Church
         : within(22, 25) ? tUse::Temple
         : within(26, 27) ? tUse::Mosque
         : within(29, 31) ? tUse::Radio
         : function == 35 ? tUse::Cooling
                          : tUse::Other;
}

tSymbol LandmarkSymbol(tAttributes& attributes) {
  enum { kIsCairn = 1, kIsMast = 7, kIsDome = 15, kIsTower = 17, kIsSpire = 20 };
  const int kind = attributes.Choice(tAttribute::LandmarkKind);
  const tUse use = UseOf(attributes);
  if (kind == kIsCairn) return kNearCairn;
  if (use == tUse::Church && (kind == kIsDome || kind == kIsTower || kind == kIsSpire))
    return kGeneralChurch;
  if (use == tUse::Radio && kind == kIsMast) return kGeneralRadioMast;
  if (use == tUse::Radio && kind == kIsTower) return kGeneralRadioTower;
  if (use == tUse::Mosque && kind == kIsSpire) return kGeneralMosque;
  return LookUp(kind, {{2, kGeneralCemetery},
                       {3, kGeneralChimney},
                       {4, kGeneralDishAerial},
                       {5, kGeneralFlagstaff},
                       {6, kGeneralFlareStack},
                       {kIsMast, kGeneralMast},
                       {9, kGeneralMonument},
                       {10, kGeneralMonument},
                       {12, kGeneralMonument},
                       {13, kGeneralMonument},
                       {kIsTower, kGeneralTower},
                       {18, kGeneralWindmill},
                       {19, kGeneralWindTurbine}})
      .value_or(kGeneralLandmark);
}

tSymbol StructureSymbol(tClass objectClass, tAttributes& attributes) {
  switch (objectClass) {
    case tClass::Building:
      return LookUp(UseOf(attributes), {{tUse::Church, kGeneralChurch},
                                        {tUse::Temple, kGeneralTemple},
                                        {tUse::Mosque, kGeneralMosque},
                                        {tUse::Cooling, kGeneralSilo}})
          .value_or(kGeneralBuilding);
    case tClass::Fort:
      return kGeneralFort;
    case tClass::Landmark:
      return LandmarkSymbol(attributes);
    case tClass::ProductionArea:
      return LookUp(attributes.Choice(tAttribute::ProductionKind), {{1, kGeneralQuarry},
                                                                    {2, kGeneralQuarry},
                                                                    {5, kGeneralFlareStack},
                                                                    {8, kGeneralSilo},
                                                                    {9, kGeneralWindTurbine}})
          .value_or(kGeneralTimberYard);
    case tClass::Silo:
      return LookUp(attributes.Choice(tAttribute::SiloKind),
                    {{2, kGeneralTank}, {3, kGeneralTower}, {4, kGeneralWaterTower}})
          .value_or(kGeneralSilo);
    default:
      return kGeneralLandmark;
  }
}

std::optional<tSymbol> ControlPointSymbol(tClass objectClass, tAttributes& attributes,
                                          bool shapes) {
  const int kind = attributes.Choice(tAttribute::ControlPointKind);
  if (kind == 0) return {};
  if (!shapes || objectClass != tClass::ControlPoint) return kGeneralControlPoint;
  return LookUp(kind, {{1, kGeneralTriangulationPoint},
                       {2, kGeneralObservationSpot},
                       {3, kGeneralPosition},
                       {4, kGeneralBenchMark}});
}

tSymbol StationSymbol(tClass objectClass, bool shapes) {
  if (objectClass == tClass::PilotBoarding) return kGeneralPilotBoarding;
  if (!shapes) return kGeneralSignalStation;
  return LookUp(objectClass, {{tClass::CoastguardStation, kGeneralCoastguard},
                              {tClass::RescueStation, kGeneralRescueStation},
                              {tClass::TrafficSignal, kGeneralSignalStation},
                              {tClass::WarningSignal, kGeneralSignalStation}})
      .value_or(kGeneralPosition);
}

tSymbol HarbourSymbol(tClass objectClass, tAttributes& attributes, const tSymbolStyle& style) {
  constexpr int kMooringBuoy = 7, kOrange = 11;
  if (objectClass != tClass::Mooring) return kGeneralPlace;
  if (!style.shapes) return kGeneralMooring;
  // Unlike other buoys, an orange one is not drawn as a brown one.
  const bool hasOwnShape = attributes.Choice(tAttribute::MooringKind) == kMooringBuoy &&
                           attributes.Choice(tAttribute::Colour) != kOrange;
  return MooringSymbol(tAid::Of(objectClass, attributes), hasOwnShape, style);
}

tSymbol Danger(tSymbol byDay, tSymbol byNight, const tSymbolStyle& style) {
  return NearOrFar(style.night ? byNight : byDay, style);
}

tSymbol RockSymbol(tAttributes& attributes, const tSymbolStyle& style) {
  enum { kSubmerged = 3, kCovers = 4, kAwash = 5 };
  const int level = attributes.Choice(tAttribute::WaterLevel);
  if (level == kSubmerged)
    return Danger(kDangersNearRockSubmerged, kDangersNearRockSubmergedNight, style);
  if (level == kAwash) return Danger(kDangersNearRockAwash, kDangersNearRockAwashNight, style);
  return NearOrFar(level == kCovers ? kDangersNearRockDrying : kDangersNearRock, style);
}

std::optional<tSymbol> WreckSymbol(tClass objectClass, tAttributes& attributes,
                                   const tSymbolStyle& style) {
  enum { kNotDangerous = 1, kScatteredRemains = 3, kShowsHull = 5 };
  if (objectClass == tClass::WreckOfInterest) return kDangersNearWreckOfInterest;
  if (objectClass != tClass::Wreck) return {};
  const int kind = attributes.Choice(tAttribute::WreckKind);
  if (kind == kShowsHull) return NearOrFar(kDangersNearWreckHull, style);
  // Only these two are known to be harmless: not one whose masts show, nor one of unknown kind.
  if (kind == kNotDangerous || kind == kScatteredRemains)
    return NearOrFar(kDangersNearWreck, style);
  return Danger(kDangersNearWreckDangerous, kDangersNearWreckDangerousNight, style);
}

tPointLook SeabedLook(tClass objectClass, tAttributes& attributes) {
  constexpr const char* kBottoms[] = {"", "M", "Cy", "Si", "S",  "St", "G", "P",  "Cb", "R",
                                      "", "R", "",   "",   "Co", "",   "",  "Sh", "R"};
  const size_t bottom = attributes.Choice(tAttribute::Surface);
  if (bottom == 0) return {.label = objectClass == tClass::Weed ? "Wd" : ""};
  if (objectClass != tClass::Seabed) return {kGeneralSeabedFeature};
  return {.label = bottom < std::size(kBottoms) ? kBottoms[bottom] : ""};
}

/** Its arrow comes in 16 directions, its double arrow in 8. It points over the ground, however the
 *  chart is turned. */
tSymbol CallingInSymbol(tAttributes& attributes, double rotation) {
  enum { kOneWay = 3, kTwoWay = 4 };
  const int flow = attributes.Choice(tAttribute::TrafficFlow);
  const auto degrees = attributes.Number(tAttribute::Orientation);
  if ((flow != kOneWay && flow != kTwoWay) || !degrees || *degrees > 360)
    return kTrafficCallingInPoint;
  const auto direction = static_cast<int>(std::lround(NormalBearing(*degrees - rotation) / 22.5));
  return tSymbol(flow == kOneWay ? kTrafficCallingInOneWay + direction % 16
                                 : kTrafficCallingInTwoWay + direction % 8);
}

std::optional<tSymbol> AnnotationSymbol(const tLayer& layer, tClass objectClass,
                                        tAttributes& attributes) {
  if (objectClass != tClass::Annotation) return kGeneralPlace;
  if (layer.number != static_cast<uint16_t>(tClass::Road)) return {};
  return LookUp(attributes.Choice(tAttribute::RoadKind), {{1, kGeneralMotorway},
                                                          {2, kGeneralRoadMajor},
                                                          {3, kGeneralRoadOtherMajor},
                                                          {5, kGeneralRoadConnecting}});
}

}  // namespace

tPointLook LookOfPoint(const tLayer& layer, tClass objectClass, tAttributes& attributes,
                       const tChartTexts& texts, const tSymbolStyle& style) {
  constexpr int kRamp = 12;
  const auto text = [&](tAttribute attribute) {
    const auto code = attributes.Number(attribute);
    return code ? texts.Find(static_cast<uint16_t>(*code)).value_or("") : "";
  };
  const auto isShapeOf = [&](tClass which) { return style.shapes && objectClass == which; };
  switch (layer.Group()) {
    case tGroup::Annotations:
      return {AnnotationSymbol(layer, objectClass, attributes), text(tAttribute::Name)};
    case tGroup::ControlPoints:
      return {ControlPointSymbol(objectClass, attributes, style.shapes)};
    case tGroup::BuiltUp:
      return {isShapeOf(tClass::Pylon) ? kGeneralPosition : kGeneralBuiltUp};
    case tGroup::Fishing:
      return {isShapeOf(tClass::MarineFarm) ? kGeneralMarineFarm : kGeneralFishing};
    case tGroup::Landmarks:
      return {style.shapes ? StructureSymbol(objectClass, attributes) : kGeneralLandmark};
    case tGroup::Seabed:
      return SeabedLook(objectClass, attributes);
    case tGroup::Obstructions:
      return {Danger(kDangersNearObstruction, kDangersNearObstructionNight, style)};
    case tGroup::Harbour:
      return {HarbourSymbol(objectClass, attributes, style)};
    case tGroup::Rocks:
      return {RockSymbol(attributes, style)};
    case tGroup::Stations:
      return {StationSymbol(objectClass, style.shapes)};
    case tGroup::Shoreline:
      return {attributes.Choice(tAttribute::ShorelineKind) == kRamp
                  ? kGeneralSlipway
                  : kGeneralShorelineConstruction};
    case tGroup::Routeing:
      if (objectClass != tClass::CallingInPoint) return {kTrafficCaution};
      return {CallingInSymbol(attributes, style.rotation), text(tAttribute::RadioChannel)};
    case tGroup::Wrecks:
      return {WreckSymbol(objectClass, attributes, style)};
    default:
      return {SymbolOfGroup(layer.Group())};
  }
}

}  // namespace chart
