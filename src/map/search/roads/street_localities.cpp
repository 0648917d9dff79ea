#include <algorithm>
#include <ranges>

#include "map/search/roads/street_pieces.h"
#include "map/search/roads/street_search.h"

std::vector<tStreetResult> FindStreetLocalities(const tMapSearchKey& key, const tSearchArea& area,
                                                const tAbortFlag& abort) {
  tLoadedMaps maps;
  std::vector<tStreetResult> found;
  for (tStreet& street : StreetsNamed(maps, key.name)) {
    if (maps.Order(street.key, key) != 0) continue;
    for (const tAT5NameReference& piece : street.pieces) {
      if (abort) return found;
      if (!area.anyLocality && !street.LiesIn(piece, area.locality)) continue;
      const std::optional<tAT5RoadFeature> road = street.Read(piece);
      if (!road) continue;
      const tAT5Place place = street.PlaceOf(*road);
      const tStreetResult result{street.KeyOf(*road), place, place.postalCode,
                                 road->vertices.Start()};

      const bool isSifted = piece.leftLocality >= 0 && piece.rightLocality >= 0;
      if (!area.anyLocality && !isSifted && maps.Order(place, area.locality) != 0) continue;
      if (!area.anyPostalCode && result.postalCode != area.postalCode) continue;
      const auto isSame = [&](const tStreetResult& other) {
        return other.postalCode == result.postalCode && other.locality == result.locality &&
               other.street == result.street;
      };
      // Most pieces lie where the one before them does.
      if (std::ranges::none_of(found | std::views::reverse, isSame)) found.push_back(result);
    }
  }
  return found;
}
