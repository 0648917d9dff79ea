#include "map/search/loaded_maps.h"

#include "map/database/map_database.h"
#include "map/database/road_names.h"

tAT5Reader& tOpenMap::Opened(std::optional<tAT5Reader>& reader) const {
  if (!reader) library.OpenReader(reader.emplace());
  return *reader;
}

bool tOpenMap::Seek(const tAT5OffsetTable& table, int record) {
  if (record < 0 || record >= table.count) return false;
  const int first = record - record % kWordsAtOnce;
  const std::int64_t position = table.position + std::int64_t{first} * kWordBytes;
  tAT5Reader& in = In();
  if (std::exchange(wordsPosition, position) != position) {
    words = {};
    in.SeekTo(position);
    in.ReadBytes(words);
  }
  in.SeekTo(std::int64_t{table.pool} +
            LoadLittle<std::uint32_t>(words.data() + (record - first) * kWordBytes));
  return in.IsGood();
}

tMapSearchKey tOpenMap::ReadStreetKey(int street) {
  if (street < 1 || !Seek(library.streets, street)) return {};
  tAT5StreetName read = ReadStreetName(In());
  if (!In().IsGood()) return {};
  return {InOneLine(std::move(read.name)), std::move(read.type), read.prefix, read.suffix};
}

tLoadedMaps::tLoadedMaps() : catalogue(MapDatabase().Catalogue()) {
  for (const tRef<tAT5Library>& library : catalogue.atlases) {
    maps.emplace_back(*library, catalogue.scan);
  }
}

tOpenMap* tLoadedMaps::Find(const tMapNumber& number) {
  return number.scan == catalogue.scan && catalogue.Find(number.index) ? &maps[number.index]
                                                                       : nullptr;
}

bool tLoadedMaps::IsSearched(const tAT5Library& library, tUse use) const {
  constexpr int kFirstWithNames = 3;
  if (use == kObjects) return true;
  const bool standsIn = use == kHighways && !catalogue.hasDetailedMaps;
  return library.version >= kFirstWithNames && (!library.isBackgroundMap || standsIn);
}

std::vector<tOpenMap*> tLoadedMaps::For(tUse use) {
  std::vector<tOpenMap*> searched;
  for (tOpenMap& map : maps) {
    if (IsSearched(map.library, use)) searched.push_back(&map);
  }
  return searched;
}

int tNameOrder::operator()(const tMapSearchKey& a, const tMapSearchKey& b) const {
  if (const int order = (*this)(a.name, b.name)) return order;
  if (const int order = (*this)(a.qualifier, b.qualifier)) return order;
  return a.prefix != b.prefix ? a.prefix - b.prefix : a.code2 - b.code2;
}

int tNameOrder::operator()(const tLocality& a, const tLocality& b) const {
  if (const int order = (*this)(a.city, b.city)) return order;
  if (const int order = (*this)(a.country, b.country)) return order;
  return (*this)(a.state, b.state);
}
