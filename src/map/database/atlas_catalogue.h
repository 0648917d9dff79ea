#pragma once

#include <optional>
#include <vector>

#include "map/database/at5/library.h"

/** Maps from this version on sort their names without regard to accents. */
constexpr int kModernMapVersion = 10;

/** The file that lists the names of a whole set of maps. */
struct tSearchIndexFile {
  std::int32_t fileId = -1;
  /** Of its top-level table, and the count that stands there. */
  std::int32_t position = 0;
  std::int32_t count = 0;
  tString region;
};

/** The maps on all drives. Under the read lock. */
struct tAtlasCatalogue {
  /** The best first; each knows its index. */
  std::vector<tRef<tAT5Library>> atlases;
  /** The layers that any of them draws, rising. */
  std::vector<tAT5Layer> drawLayers;
  std::optional<tSearchIndexFile> searchIndex;

  /** Of the newest versioned map, the date in seconds since 2000. */
  std::int32_t newestMapVersion = 0;
  std::optional<std::int32_t> newestMapDate;
  /** By the search index files. At least one of them holds. */
  bool hasEuropeRegion = false, hasOtherRegion = true;
  /** One that is no background map lists highways. */
  bool hasDetailedMaps = false;
  /** There has been one since the unit was switched on. */
  bool hasModernMaps = false;
  /** Counts the scans: an index that was noted under another count means nothing any more. */
  int scan = 0;

  /** Null for an index that is none. */
  const tAT5Library* Find(int map) const {
    return std::size_t(map) < atlases.size() ? atlases[map].Get() : nullptr;
  }

  /** Opens the maps that the user's choice of map data allows, in place of the ones before. */
  void ScanAtlases();
  /** What the maps want the user to know, the most important first, a line for each. */
  tString ReadNotices() const;

 private:
  /** Of two files of one map, the newer stays. */
  void Add(const tRef<tAT5Library>& library);
  bool IsNewest(const tAT5Library& library);
  void ReadSearchIndexFile(std::int32_t fileId);
  void RetireOlderMaps();
  void Order();
  void CollectDrawLayers();
};
