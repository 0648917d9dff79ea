#include "make_map/town/kinds.h"

#include "graphics/colours.h"
#include "graphics/map_colours.h"
#include "make_map/shapes/layers.h"

namespace mapmaker {
namespace {

constexpr double kAll = 310;

constexpr tLineStyle Road(int colour, int metres, int leastPixels) {
  return {colour, metres, tWidth::Metres, leastPixels};
}
constexpr tLineStyle Dashed(int colour) {
  return {.colour = colour, .pattern = 0b11100, .patternLength = 5};
}

// clang-format off
constexpr tAreaKind kAreaKinds[] = {
    {"ground",   "", "",                  kLayerGround,    kAll, kMapGround,   kNoFill},
    {"sea",      "", "",                  kLayerSea,       kAll, kMapWater,    kNoFill},
    {"shallows", "", "",                  kLayerShallows,  kAll, kMapShallows, kNoFill,
     "wetland=tidalflat natural=shoal,reef,mud natural=sand,shingle,bare_rock&tidal=yes"},
    {"building", "Land", "Buildings",     kLayerBuildings, 3.5,  kMapBuilding, kMapBuildingEdge, "building=*"},
    {"lake",     "Water", "Lakes",        kLayerLakes,     kAll, kMapWater,    kNoFill,
     "natural=water waterway=riverbank,dock landuse=reservoir,basin,pond"},
    {"quay",     "Water", "Piers",        kLayerPiers,     20,   kMapPier,     kMapCoast,
     "man_made=pier,breakwater,groyne waterway=dam,weir"},
    {"beach",    "Land", "Beaches",       kLayerBeaches,   80,   kMapSand,     kNoFill, "natural=beach"},
    {"sand",     "Land", "Beaches",       kLayerSand,      80,   kMapSand,     kNoFill, "natural=sand", true},
    {"wood",     "Land", "Woods",         kLayerWood,      80,   kMapWood,     kNoFill, "natural=wood landuse=forest"},
    {"park",     "Land", "Parks",         kLayerPark,      80,   kMapPark,     kNoFill,
     "leisure=park,golf_course landuse=cemetery,recreation_ground"},
    {"marsh",    "Land", "Parks",         kLayerGrass,     20,   kMapGrass,    kNoFill, "wetland=mangrove,saltmarsh", true},
    {"grass",    "Land", "Parks",         kLayerGrass,     20,   kMapGrass,    kNoFill,
     "landuse=grass,meadow leisure=pitch,garden natural=grassland,heath,scrub,wetland"},
    {"works",    "Land", "Built-up Areas", kLayerWorks,    80,   kMapWorks,    kNoFill, "landuse=industrial,railway,port"},
    {"built-up", "Land", "Built-up Areas", kLayerBuiltUp,  80,   kMapBuiltUp,  kNoFill, "landuse=residential,commercial,retail"},
    {"rock",     "", "",                  kLayerGround,    kAll, kNoFill,      kNoFill, "natural=bare_rock,shingle", true},
};

using enum tWayUse;
constexpr tWayKind kWayKinds[] = {
    {"highway", "Roads", "Highways",   Highway, kLayerRoads,    kAll, Road(kMapHighway, 18, 5),  kMapHighwayEdge, 3, "highway=motorway,trunk"},
    {"ramp",    "Roads", "Highways",   Street,  kLayerRoads,    20,   Road(kMapHighway, 10, 3),  kMapHighwayEdge, 2, "highway=motorway_link,trunk_link"},
    {"main",    "Roads", "Main Roads", Street,  kLayerRoads,    80,   Road(kMapMainRoad, 16, 4), kMapMainRoadEdge, 2,
     "highway=primary,secondary,primary_link,secondary_link"},
    {"street",  "Roads", "Streets",    Street,  kLayerRoads,    20,   Road(kMapStreet, 12, 3),   kMapRoadEdge,    1,
     "highway=tertiary,tertiary_link,residential,unclassified,living_street,road"},
    {"lane",    "Roads", "Streets",    Street,  kLayerRoads,    5,    Road(kMapStreet, 6, 3),    kMapRoadEdge,    1, "highway=service,pedestrian"},
    {"path",    "Roads", "Paths",      Street,  kLayerPaths,    5,    Dashed(kMapPath),          kNoFill, 0,
     "highway=footway,path,cycleway,track,steps,bridleway"},
    {"railway", "Roads", "Railways",   Line,    kLayerRailways, 20,   {kMapRailway},             kNoFill, 0, "railway=rail,light_rail,narrow_gauge"},
    {"stream",  "Water", "Rivers",     Line,    kLayerStreams,  20,   {kMapRiver, 2},            kNoFill, 0, "waterway=river,stream,canal"},
    {"pier",    "Water", "Piers",      Line,    kLayerJetties,  10,   Road(kMapSoftInk, 3, 1),   kNoFill, 0,
     "man_made=pier,breakwater,groyne waterway=dam,weir"},
    {"contour", "Land", "Contours",    Contour, kLayerContours, 20,   {kMapContour},             kNoFill, 0},
    {"meeting", "Roads", "Streets",    Unseen,  kLayerPaths,    5,    {kNoFill},                 kNoFill, 0},
};

constexpr tPointKind kPointKinds[] = {
    {"island",     "Land", "Names",                 "",       kMapInk,        kAll, "place=island", 15},
    {"town",       "Cities", "Towns",               "",       kMapInk,        80,   "place=town,village", 19},
    {"quarter",    "Cities", "Districts",           "",       kMapSoftInk,    28,   "place=suburb,neighbourhood,quarter,hamlet", 15},
    {"bay",        "Water", "Names",                "",       kMapWaterInk,   20,   "natural=bay,strait", 13},
    {"lake",       "Water", "Lakes",                "",       kMapWaterInk,   kAll, "", 13},
    {"islet",      "Land", "Names",                 "",       kMapInk,        5,    "place=islet"},
    {"marina",     "Marine", "Marinas",             "anchor", kMapSignBlue,   10,   "leisure=marina amenity=ferry_terminal"},
    {"ramp",       "Marine", "Marinas",             "anchor", kMapSignBlue,   10,   "leisure=slipway", 11, false, "Boat Ramp"},
    {"dock",       "Marine", "Fuel",                "pump",   kMapSignBlue,   10,   "waterway=fuel", 11, false, "Fuel Dock"},
    {"light",      "Marine", "Lighthouses",         "light",  kMapSignRed,    20,   "man_made=lighthouse"},
    {"peak",       "Attractions", "Peaks",          "peak",   kMapSignBrown,  14,   "natural=peak"},
    {"station",    "Services", "Rail and Bus",      "train",  kMapSignBlue,   7,    "railway=station amenity=bus_station"},
    {"hospital",   "Services", "Health",            "cross",  kMapSignRed,    3.5,  "amenity=hospital,clinic,doctors,dentist,pharmacy"},
    {"museum",     "Attractions", "Museums",        "hall",   kMapSignBrown,  3.5,  "tourism=museum,gallery"},
    {"sight",      "Attractions", "Sights",         "star",   kMapSignBrown,  3.5,  "tourism=attraction,viewpoint,zoo,aquarium amenity=theatre,cinema"},
    {"garden",     "Attractions", "Parks",          "tree",   kMapSignGreen,  3.5,  "leisure=park"},
    {"fuel",       "Services", "Fuel",              "pump",   kMapSignSlate,  3.5,  "amenity=fuel", 11, true},
    {"hotel",      "Lodging", "Hotels",             "bed",    kMapSignPurple, 2.5,  "tourism=hotel,motel,hostel,guest_house,alpine_hut,wilderness_hut,camp_site,caravan_site", 11, true},
    {"rest",       "Services", "Rest Areas",        "cup",    kMapSignBlue,   7,    "highway=services,rest_area", 11, false, "Rest Area"},
    {"police",     "Services", "Police and Fire",   "shield", kMapSignSlate,  2.5,  "amenity=police,fire_station"},
    {"post",       "Services", "Post Offices",      "letter", kMapSignSlate,  2.5,  "amenity=post_office"},
    {"school",     "Services", "Schools",           "book",   kMapSignSlate,  1.7,  "amenity=school,college,university,library"},
    {"restaurant", "Food & Drink", "Restaurants",   "fork",   kMapSignOrange, 1.7,  "amenity=restaurant,fast_food", 11, true},
    {"cafe",       "Food & Drink", "Cafes",         "cup",    kMapSignOrange, 1.7,  "amenity=cafe,ice_cream", 11, true},
    {"bar",        "Food & Drink", "Pubs and Bars", "glass",  kMapSignOrange, 1.7,  "amenity=bar,pub,nightclub"},
    {"grocer",     "Shopping", "Groceries",         "bag",    kMapSignGreen,  1.7,  "shop=supermarket,convenience,bakery,butcher,greengrocer"},
    {"bank",       "Services", "Banks",             "coin",   kMapSignSlate,  1.25, "amenity=bank"},
    {"church",     "Attractions", "Places of Worship", "hall", kMapSignSlate, 1.25, "amenity=place_of_worship"},
    {"shop",       "Shopping", "Shops",             "bag",    kMapSignPurple, 1.25, "shop=*"},
};
// clang-format on

}  // namespace

std::span<const tAreaKind> AreaKinds() { return kAreaKinds; }
std::span<const tWayKind> WayKinds() { return kWayKinds; }
std::span<const tPointKind> PointKinds() { return kPointKinds; }

}  // namespace mapmaker
