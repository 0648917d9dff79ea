#include "map/search/names/name_tables.h"

namespace {

int CountOf(const tAT5Library& library, tNameTableKind kind) {
  if (kind == tNameTableKind::Streets) return std::max(library.streets.count - 1, 0);
  return kind == tNameTableKind::Highways ? library.highways.count : library.localities.count;
}

}  // namespace

template <class tKey>
tNameTable<tKey>::tNameTable(tOpenMap& map, tNameTableKind kind)
    : map(&map), kind(kind), count(CountOf(map.library, kind)) {}

template <class tKey>
tKey tNameTable<tKey>::At(int entry) const {
  if constexpr (std::is_same_v<tKey, tLocality>) {
    if (!map->Seek(map->library.localities, entry)) return {};
    tLocality locality = ReadIndexRecord(map->In());
    return map->In().IsGood() ? std::move(locality) : tLocality();
  } else {
    const bool isHighway = kind == tNameTableKind::Highways;
    return map->ReadStreetKey(isHighway ? ReadHighwayStreet(*map, entry) : entry + 1);
  }
}

template struct tNameTable<tMapSearchKey>;
template struct tNameTable<tLocality>;

int ReadHighwayStreet(tOpenMap& map, int highway) {
  return map.Seek(map.library.highways, highway) ? map.In().Packed() : 0;
}

tString MarkOrdinalSuffix(tString typed) {
  constexpr tUnit kOrdinalMark(0, 0x02);
  const int suffix = typed.Length() - 2;
  if (suffix < 1 || typed[suffix - 1].code < '0' || typed[suffix - 1].code > '9') return typed;
  tString lower = typed;
  lower.ToLower();
  const auto occurs = [&](const char* ending) { return lower.FindString(ending) >= 0; };
  if (occurs("st") || occurs("nd") || occurs("rd") || occurs("th")) {
    typed.InsertRepeated(suffix, 1, kOrdinalMark);
  }
  return typed;
}
