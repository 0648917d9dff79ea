#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "map/database/atlas_catalogue.h"
#include "map/database/bench_maps/map_bench.h"
#include "map/database/bench_maps/village.h"
#include "map/database/map_database.h"

using namespace map_bench;
using testing::ElementsAre;

class tMapTest : public testing::Test {
 protected:
  tMapTest() { Reset(); }

  /** In place of those before, in the order of the drive. */
  static void Load(const std::vector<tTestMap>& maps) {
    std::filesystem::remove_all(Folder() / "Maps0");
    std::filesystem::create_directory(Folder() / "Maps0");
    for (const tTestMap& map : maps)
      PutFile(std::to_string(&map - maps.data()) + ".at5", map.Bytes());
    Rescan();
  }
  static const tAtlasCatalogue& Catalogue() { return MapDatabase().Catalogue(); }
  static std::vector<std::string> MapNames() {
    std::vector<std::string> names;
    for (const auto& library : Catalogue().atlases) names.push_back(library->name.ToUtf8());
    return names;
  }
  static void ChangeMapData(auto change) {
    tMapData data = kMapData.Load();
    change(data);
    kMapData.Save(data);
  }
};

inline tRefArray<std::uint8_t> OnHeap(const std::string& bytes) {
  tRefArray<std::uint8_t> block(static_cast<int>(bytes.size()));
  std::copy(bytes.begin(), bytes.end(), block.Get());
  return block;
}

struct tReaderOf : tAT5Reader {
  explicit tReaderOf(const std::string& bytes, int format = 10) {
    OpenStretch(OnHeap(bytes), static_cast<int>(bytes.size()));
    version = format;
  }
};
