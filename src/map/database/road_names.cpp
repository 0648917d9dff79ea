#include "map/database/road_names.h"

#include <array>
#include <mutex>

#include "core/text/translator.h"
#include "map/database/atlas_catalogue.h"
#include "map/database/map_database.h"

namespace {

struct tNameCache {
  struct tEntry {
    int map = -1;
    std::int32_t number = -1;
    tString name;
  };
  tMutex mutex{tLockRank::Service};
  std::array<tEntry, 32> entries;
};

tNameCache& Cache() {
  static tNameCache& cache = *new tNameCache;
  return cache;
}

}  // namespace

tString GetRoadName(int map, std::int32_t nameNumber) {
  const tAT5Library* library = MapDatabase().Catalogue().Find(map);
  if (!library) return {};
  const std::lock_guard lock(Cache().mutex);
  tNameCache::tEntry& entry = Cache().entries[std::size_t(nameNumber) % Cache().entries.size()];
  if (entry.map == map && entry.number == nameNumber) return entry.name;

  tAT5Reader in;
  library->OpenReader(in);
  tString name = library->strings.TextAt(in, nameNumber);
  if (name.Length() > 2 && name.Mid(0, 2) == "I- ") name.Delete(2, 2);
  entry = {map, nameNumber, name};
  return name;
}

tString JoinRoadNames(int map, std::span<const std::int32_t> nameNumbers, bool translated) {
  tString joined;
  for (const std::int32_t& number : nameNumbers) {
    if (&number != nameNumbers.data()) joined += tUnit(' ');
    const tString name = GetRoadName(map, number);
    joined += translated ? Translator().TranslateName(name) : name;
  }
  return joined;
}

void ClearRoadNameCache() {
  const std::lock_guard lock(Cache().mutex);
  Cache().entries.fill({});
}

tString InOneLine(tString name) {
  name.ReplaceUnit('\r', ' ');
  name.ReplaceUnit('\n', ' ');
  return name;
}
