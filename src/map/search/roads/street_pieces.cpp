#include "map/search/roads/street_pieces.h"

#include "map/database/map_database.h"
#include "map/database/road_names.h"

namespace {

bool IsSame(const tString& a, const tString& b) {
  return a.ComparePrefix(b, tString::kMaxLength, true) == 0;
}

bool Fits(const tLocality& locality, const tLocality& wanted) {
  return (wanted.country.IsEmpty() || IsSame(locality.country, wanted.country)) &&
         (wanted.state.IsEmpty() || IsSame(locality.state, wanted.state)) &&
         (wanted.city.IsEmpty() || IsCity(locality, wanted.city));
}

}  // namespace

tStreet::tStreet(tOpenMap& map, int entry) : key(map.ReadStreetKey(entry + 1)), map(&map) {
  if (!key.name.IsEmpty()) pieces = ReadNameReferences(map.In());
}

bool tStreet::LiesIn(const tAT5NameReference& piece, const tLocality& wanted) {
  const auto fits = [&](std::int32_t offset) {
    if (!localities.contains(offset)) {
      map->In().SeekTo(std::int64_t{map->library.localities.pool} + offset);
      localities[offset] = ReadIndexRecord(map->In());
    }
    return Fits(localities[offset], wanted);
  };
  return piece.leftLocality < 0 || piece.rightLocality < 0 || fits(piece.leftLocality) ||
         fits(piece.rightLocality);
}

std::optional<tAT5RoadFeature> tStreet::Read(const tAT5NameReference& piece) const {
  KernelSafePoint();
  auto road = map->library.ReadFeatureAt<tAT5RoadFeature>(map->In(), piece.feature, piece.offset);
  if (road && road->vertices.Count() == 0) return std::nullopt;
  return road;
}

tMapSearchKey tStreet::KeyOf(const tAT5RoadFeature& road) const {
  if (!road.Has(road.kName | road.kNameId | road.kNameIds)) return key;
  const tString own = BuildRoadLabel(road, map->library.index, tAltitudeUnit{});
  return own.IsEmpty() ? key : tMapSearchKey{InOneLine(own)};
}

tAT5Place tStreet::PlaceOf(const tAT5RoadFeature& road, bool onTheLeft) const {
  const auto read = [&](int place) { return map->library.ReadRoadPlace(map->In(), place); };
  if (!road.Has(road.kSidePlaces)) return road.Has(road.kPlace) ? read(road.place) : tAT5Place();
  const tAT5Place left = onTheLeft ? read(road.leftPlace) : tAT5Place();
  return left.city.IsEmpty() ? read(road.rightPlace) : left;
}

std::vector<tStreet> StreetsNamed(tLoadedMaps& maps, const tString& name, bool withLonger) {
  std::vector<tStreet> streets;
  const auto add = [&](const tNameTable<tMapSearchKey>& table, const tString& text, int length) {
    for (int entry = LowerBound(table, tMapSearchKey{text}); entry < table.count; ++entry) {
      if (table.map->order(table.At(entry).name, text, length) != 0) return;
      streets.emplace_back(*table.map, entry);
    }
  };
  if (name.IsEmpty()) return streets;
  for (const auto& table : NameTables(maps, tNameTableKind::Streets)) {
    add(table, name, tString::kMaxLength);
    if (withLonger) add(table, name + " ", name.Length() + 1);
  }
  return streets;
}

bool IsCity(const tLocality& locality, const tString& city) {
  return IsSame(locality.city, city) ||
         (MapDatabase().Catalogue().hasEuropeRegion && IsSame(locality.state, city));
}
