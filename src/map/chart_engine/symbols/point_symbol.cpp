#include "map/chart_engine/symbols/point_symbol.h"

#include "map/chart_engine/symbols/aid.h"

namespace chart {
namespace {

/** The drawings of assets/chart/22-general. */
enum tGeneral {
  kAnchorage = 0,
  kBenchMark = 1,
  kBuilding = 2,
  kCoastguard = 3,
  kChurch = 4,
  kChimney = 5,
  kConnectingRoad = 6,
  kCemetery = 7,
  kControlPoint = 8,
  kBuiltUp = 9,
  kPlace = 10,
  kDishAerial = 11,
  kWaterwayMark = 12,
  kFlareStack = 13,
  kFlagstaff = 14,
  kFort = 15,
  kFishing = 16,
  kPosition = 17,
  kPractice = 18,
  kDumpingGround = 19,
  kLandRegion = 20,
  kLandmark = 21,
  kAnomaly = 22,
  kMarineFarm = 23,
  kQuarry = 24,
  kMonument = 25,
  kMooring = 26,
  kConstruction = 27,
  kMosque = 28,
  kRadioMast = 29,
  kMast = 30,
  kObservationSpot = 31,
  kPlatform = 32,
  kPilot = 33,
  kSlipway = 34,
  kOtherMajorRoad = 35,
  kRescue = 36,
  kSeabedFeature = 37,
  kSignalStation = 38,
  kMajorRoad = 39,
  kMotorway = 40,
  kTimberYard = 41,
  kTemple = 42,
  kSilo = 43,
  kTank = 44,
  kTriangulation = 45,
  kRadioTower = 46,
  kTower = 47,
  kWaterTower = 48,
  kMovingWater = 49,
  kWindTurbine = 50,
  kWindmill = 51,
};

tSymbol General(tGeneral code) { return {kGeneral, code}; }

template <class tKey, class tResult = tGeneral>
using tTable = std::initializer_list<std::pair<tKey, tResult>>;

template <class tKey, class tResult = tGeneral>
std::optional<tResult> LookUp(
    tKey key, tTable<std::type_identity_t<tKey>, std::type_identity_t<tResult>> table) {
  for (const auto& [known, result] : table) {
    if (known == key) return result;
  }
  return {};
}

std::optional<tSymbol> General(std::optional<tGeneral> code) {
  return code ? std::optional(General(*code)) : std::nullopt;
}

/** The groups in which all features look the same. */
std::optional<tGeneral> SymbolOfGroup(tGroup group) {
  using enum tGroup;
  return LookUp(group, {{Anchorages, kAnchorage},
                        {Buildings, kBuilding},
                        {Collections, kPlace},
                        {Land, kLandRegion},
                        {Magnetism, kAnomaly},
                        {Manoeuvres, kPlace},
                        {Military, kPractice},
                        {Offshore, kPlatform},
                        {Elevations, kPlace},
                        {Settlements, kPlace},
                        {Streams, kMovingWater},
                        {Transport, kPlace},
                        {Regions, kControlPoint},
                        {Vegetation, kPlace},
                        {Dumping, kDumpingGround},
                        {Waterways, kWaterwayMark}});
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
  if (kind == kIsCairn) return {kNearAids, 152};
  if (use == tUse::Church && (kind == kIsDome || kind == kIsTower || kind == kIsSpire))
    return General(kChurch);
  if (use == tUse::Radio && kind == kIsMast) return General(kRadioMast);
  if (use == tUse::Radio && kind == kIsTower) return General(kRadioTower);
  if (use == tUse::Mosque && kind == kIsSpire) return General(kMosque);
  return General(LookUp(kind, {{2, kCemetery},
                               {3, kChimney},
                               {4, kDishAerial},
                               {5, kFlagstaff},
                               {6, kFlareStack},
                               {kIsMast, kMast},
                               {9, kMonument},
                               {10, kMonument},
                               {12, kMonument},
                               {13, kMonument},
                               {kIsTower, kTower},
                               {18, kWindmill},
                               {19, kWindTurbine}})
                     .value_or(kLandmark));
}

tSymbol StructureSymbol(tClass objectClass, tAttributes& attributes) {
  switch (objectClass) {
    case tClass::Building:
      return General(LookUp(UseOf(attributes), {{tUse::Church, kChurch},
                                                {tUse::Temple, kTemple},
                                                {tUse::Mosque, kMosque},
                                                {tUse::Cooling, kSilo}})
                         .value_or(kBuilding));
    case tClass::Fort:
      return General(kFort);
    case tClass::Landmark:
      return LandmarkSymbol(attributes);
    case tClass::ProductionArea:
      return General(
          LookUp(attributes.Choice(tAttribute::ProductionKind),
                 {{1, kQuarry}, {2, kQuarry}, {5, kFlareStack}, {8, kSilo}, {9, kWindTurbine}})
              .value_or(kTimberYard));
    case tClass::Silo:
      return General(LookUp(attributes.Choice(tAttribute::SiloKind),
                            {{2, kTank}, {3, kTower}, {4, kWaterTower}})
                         .value_or(kSilo));
    default:
      return General(kLandmark);
  }
}

std::optional<tSymbol> ControlPointSymbol(tClass objectClass, tAttributes& attributes,
                                          bool shapes) {
  const int kind = attributes.Choice(tAttribute::ControlPointKind);
  if (kind == 0) return {};
  if (!shapes || objectClass != tClass::ControlPoint) return General(kControlPoint);
  return General(
      LookUp(kind, {{1, kTriangulation}, {2, kObservationSpot}, {3, kPosition}, {4, kBenchMark}}));
}

tSymbol StationSymbol(tClass objectClass, bool shapes) {
  if (objectClass == tClass::PilotBoarding) return General(kPilot);
  if (!shapes) return General(kSignalStation);
  return General(LookUp(objectClass, {{tClass::CoastguardStation, kCoastguard},
                                      {tClass::RescueStation, kRescue},
                                      {tClass::TrafficSignal, kSignalStation},
                                      {tClass::WarningSignal, kSignalStation}})
                     .value_or(kPosition));
}

tSymbol HarbourSymbol(tClass objectClass, tAttributes& attributes, const tSymbolStyle& style) {
  constexpr int kMooringBuoy = 7, kOrange = 11;
  if (objectClass != tClass::Mooring) return General(kPlace);
  if (!style.shapes) return General(kMooring);
  // Unlike other buoys, an orange one is not drawn as a brown one.
  const bool hasOwnShape = attributes.Choice(tAttribute::MooringKind) == kMooringBuoy &&
                           attributes.Choice(tAttribute::Colour) != kOrange;
  return MooringSymbol(tAid::Of(objectClass, attributes), hasOwnShape, style);
}

/** The codes are those of the near font; the far one lacks code 1. */
tSymbol Danger(int byDay, int byNight, const tSymbolStyle& style) {
  const int code = style.night ? byNight : byDay;
  return style.near ? tSymbol(kNearDangers, code) : tSymbol(kFarDangers, std::max(code - 1, 0));
}

tSymbol RockSymbol(tAttributes& attributes, const tSymbolStyle& style) {
  enum { kSubmerged = 3, kCovers = 4, kAwash = 5 };
  const int level = attributes.Choice(tAttribute::WaterLevel);
  if (level == kSubmerged) return Danger(3, 10, style);
  if (level == kAwash) return Danger(5, 11, style);
  return level == kCovers ? Danger(4, 4, style) : Danger(2, 2, style);
}

std::optional<tSymbol> WreckSymbol(tClass objectClass, tAttributes& attributes,
                                   const tSymbolStyle& style) {
  enum { kNotDangerous = 1, kScatteredRemains = 3, kShowsHull = 5 };
  if (objectClass == tClass::WreckOfInterest) return tSymbol(kNearDangers, 1);
  if (objectClass != tClass::Wreck) return {};
  const int kind = attributes.Choice(tAttribute::WreckKind);
  if (kind == kShowsHull) return Danger(8, 8, style);
  // Only these two are known to be harmless: not one whose masts show, nor one of unknown kind.
  if (kind == kNotDangerous || kind == kScatteredRemains) return Danger(6, 6, style);
  return Danger(7, 12, style);
}

tPointLook SeabedLook(tClass objectClass, tAttributes& attributes) {
  constexpr const char* kBottoms[] = {"", "M", "Cy", "Si", "S",  "St", "G", "P",  "Cb", "R",
                                      "", "R", "",   "",   "Co", "",   "",  "Sh", "R"};
  const size_t bottom = attributes.Choice(tAttribute::Surface);
  if (bottom == 0) return {.label = objectClass == tClass::Weed ? "Wd" : ""};
  if (objectClass != tClass::Seabed) return {General(kSeabedFeature)};
  return {.label = bottom < std::size(kBottoms) ? kBottoms[bottom] : ""};
}

/** Its arrow comes in 16 directions, its double arrow in 8. */
std::optional<tSymbol> CallingInSymbol(tAttributes& attributes) {
  enum { kOneWay = 3, kTwoWay = 4 };
  const int flow = attributes.Choice(tAttribute::TrafficFlow);
  if (flow != kOneWay && flow != kTwoWay) return tSymbol(kTraffic, 0);
  const auto degrees = attributes.Number(tAttribute::Orientation);
  if (!degrees || *degrees > 360) return {};
  const auto direction = static_cast<int>(*degrees / 22.5);
  return tSymbol(kTraffic, flow == kOneWay ? 1 + direction % 16 : 17 + direction % 8);
}

std::optional<tSymbol> AnnotationSymbol(const tLayer& layer, tClass objectClass,
                                        tAttributes& attributes) {
  if (objectClass != tClass::Annotation) return General(kPlace);
  if (layer.number != static_cast<uint16_t>(tClass::Road)) return {};
  return General(
      LookUp(attributes.Choice(tAttribute::RoadKind),
             {{1, kMotorway}, {2, kMajorRoad}, {3, kOtherMajorRoad}, {5, kConnectingRoad}}));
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
      return {General(isShapeOf(tClass::Pylon) ? kPosition : kBuiltUp)};
    case tGroup::Fishing:
      return {General(isShapeOf(tClass::MarineFarm) ? kMarineFarm : kFishing)};
    case tGroup::Landmarks:
      return {style.shapes ? StructureSymbol(objectClass, attributes) : General(kLandmark)};
    case tGroup::Seabed:
      return SeabedLook(objectClass, attributes);
    case tGroup::Obstructions:
      return {Danger(0, 9, style)};
    case tGroup::Harbour:
      return {HarbourSymbol(objectClass, attributes, style)};
    case tGroup::Rocks:
      return {RockSymbol(attributes, style)};
    case tGroup::Stations:
      return {StationSymbol(objectClass, style.shapes)};
    case tGroup::Shoreline:
      if (objectClass != tClass::ShorelineConstruction) return {General(kConstruction)};
      if (attributes.Choice(tAttribute::ShorelineKind) == kRamp) return {General(kSlipway)};
      return {};
    case tGroup::Routeing:
      if (objectClass != tClass::CallingInPoint) return {tSymbol(kTraffic, 25)};
      return {CallingInSymbol(attributes), text(tAttribute::RadioChannel)};
    case tGroup::Wrecks:
      return {WreckSymbol(objectClass, attributes, style)};
    default:
      return {General(SymbolOfGroup(layer.Group()))};
  }
}

}  // namespace chart
