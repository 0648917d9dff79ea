#include <cmath>

#include "graphics/map_colours.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/shapes/symbols.h"
#include "make_map/town/countries.h"
#include "make_map/world/shape_file.h"
#include "make_map/world/world.h"

namespace mapmaker {
namespace {

struct tCityKind {
  const char* name;
  double largest;
  int dotPixels, dotColour;
  int textSize, textColour;
};
enum { kCapital, kLarge, kMedium, kSmall };
constexpr tCityKind kKinds[] = {
    {"Capitals", 40000, 9, kMapSignRed, 15, kMapInk},
    {"Large Cities", 20000, 7, kMapMainRoad, 13, kMapInk},
    {"Medium Cities", 3500, 7, kMapStreet, 11, kMapInk},
    {"Small Cities", 2500, 5, kMapStreet, 11, kMapSoftInk},
};

int Define(tMap& map, const tCityKind& kind) {
  const tPointStyle style{.symbol = map.AddSymbol(DotSymbol(kind.dotPixels, kind.dotColour)),
                          .labelFlags = kLabelToTheRight | kLabelMiddle,
                          .textSize = kind.textSize,
                          .textColour = kind.textColour,
                          .haloColour = kMapHalo,
                          .labelOffset = {kind.dotPixels / 2 + 3, 0}};
  return map.Define({.group = "Cities",
                     .layerName = kind.name,
                     .layer = kLayerTowns,
                     .largest = kind.largest,
                     .searchFlags = kOffered | kSearchable,
                     .fields = kPointName | kPointVertex | kPointPlace,
                     .vertexFields = kVertexPosition | kVertexPriority,
                     .pointBands = ThinnedBands(style, kind.largest),
                     .hasTranslatedNames = true});
}

}  // namespace

std::vector<tLabel> DefineCities(tMap& map) {
  std::vector<int> definitions;
  for (const tCityKind& kind : kKinds) definitions.push_back(Define(map, kind));

  enum { kName, kRank, kClass, kPeople, kState, kCountry };
  std::vector<tLabel> labels;
  for (const tShape& city :
       NaturalEarth("10m", "populated_places_simple",
                    {"name", "scalerank", "featurecla", "pop_max", "adm1name", "adm0name"})) {
    const auto& value = city.values;
    // The source's rank knows that a small town in an empty land deserves its name.
    const int rank = std::atoi(value[kRank].c_str());
    const double people = std::max(1.0, std::atof(value[kPeople].c_str()));
    const int kind = value[kClass] == "Admin-0 capital" ? kCapital
                     : people >= 1e6 || rank <= 3       ? kLarge
                     : people >= 1e5 || rank <= 6       ? kMedium
                                                        : kSmall;
    tPlace place{.state = value[kState], .country = value[kCountry]};
    // Elsewhere there are a Maryland and a Montana, too.
    if (place.country == "United States of America") place.state = StateCode(place.state);
    const tDegrees at = city.parts.at(0).at(0);
    labels.push_back(
        {definitions[kind],
         {.name = value[kName], .at = {Projected(at.latitude, at.longitude)}, .place = place},
         rank - std::log10(people) - (kind == kCapital ? 1.5 : 0)});
    labels.back().keepsItsPlace = rank == 0;
  }
  return labels;
}

}  // namespace mapmaker
