#include "map/search/objects/map_object.h"

#include <algorithm>
#include <mutex>

#include "map/database/atlas_catalogue.h"
#include "map/database/map_database.h"
#include "map/database/map_read_lock.h"
#include "map/database/search/object_search.h"

namespace {

struct tObjectCache {
  static constexpr std::size_t kMost = 120;

  struct tEntry {
    tMercatorPoint position;
    tString name;
    /** A search that ends while a scan waits leaves an object of the old maps behind. */
    int scan;
    tSharedHandle object;
  };
  tMutex mutex{tLockRank::Service};
  /** The one that was used last comes first. */
  std::vector<tEntry> entries;
};

tObjectCache& Cache() {
  static tObjectCache& cache = *new tObjectCache;
  return cache;
}

}  // namespace

tSharedHandle FindMapObjectAt(const tMercatorPoint& position, const tString& name) {
  const tMapReadGuard guard;
  const int scan = MapDatabase().Catalogue().scan;
  auto& [mutex, entries] = Cache();
  {
    const std::lock_guard lock(mutex);
    const auto known = std::ranges::find_if(entries, [&](const tObjectCache::tEntry& entry) {
      return entry.position == position && entry.scan == scan && entry.name == name;
    });
    if (known != entries.end()) {
      std::rotate(entries.begin(), known, known + 1);
      return entries.front().object;
    }
  }
  const tSharedHandle object = SearchObjectAtPoint(position, name);
  if (!object) return object;
  const std::lock_guard lock(mutex);
  if (entries.size() == tObjectCache::kMost) entries.pop_back();
  entries.insert(entries.begin(), {position, name, scan, object});
  return object;
}

void ForgetMapObjects() {
  const std::lock_guard lock(Cache().mutex);
  Cache().entries.clear();
}
