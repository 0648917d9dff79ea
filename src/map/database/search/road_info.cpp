#include "map/database/search/road_info.h"

#include "core/text/number_text.h"
#include "core/text/translator.h"
#include "map/database/search/house_numbers.h"

namespace {

void AppendItem(tString& list, const tString& item) {
  if (!list.IsEmpty() && !item.IsEmpty()) list += ", ";
  list += item;
}

tString NameOf(const tAT5Library& library, tAT5Reader& in, const tAT5RoadFeature& road) {
  tString name;
  if (road.Has(road.kName | road.kNameId | road.kNameIds) ||
      !road.Has(road.kStreet | road.kStreets)) {
    name = BuildRoadLabel(road, library.index, kUnitSettings.Load().altitude);
  }
  if (!name.IsEmpty()) return name;
  if (road.Has(road.kStreet)) return library.ComposeRoadName(in, road.street);
  for (const std::int32_t street : road.streets)
    AppendItem(name, library.ComposeRoadName(in, street));
  return name;
}

}  // namespace

void AppendAddressLines(tString& text, const tAT5Locality& locality) {
  const auto& [city, county, state, country] = locality;
  tString line = Translator().TranslateName(city);
  if (city.IsEmpty() && !county.IsEmpty() && country == "USA") line = county + " County";
  if (state != city) AppendItem(line, state);
  if (state.Length() != 2) AppendItem(line, Translator().TranslateName(country));
  if (!text.IsEmpty() && !line.IsEmpty()) text += tUnit('\n');
  text += line;
}

tString NameRoadAt(const tAT5Library& library, tAT5Reader& in, const tAT5RoadFeature& road,
                   int vertex, const tMercatorPoint& point, bool isClose) {
  tString name = NameOf(library, in, road);
  if (!isClose || road.vertices.addresses.empty()) return name;
  if (const auto number = InterpolateHouseNumber(road.vertices, vertex, point)) {
    name = StreetCustoms().NumberFollowsStreet(name) ? name + " " + IntText(*number)
                                                     : IntText(*number) + " " + name;
  }
  if (road.Has(road.kSidePlaces | road.kPlace)) {
    const int place = road.Has(road.kSidePlaces) ? road.rightPlace : road.place;
    AppendAddressLines(name, library.ReadRoadPlace(in, place));
  }
  return name;
}
