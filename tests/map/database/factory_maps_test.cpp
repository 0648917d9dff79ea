#include <set>

#include "bench/factory_files.h"
#include "map/database/at5/block_grid.h"
#include "map/database/map_test.h"
#include "map/database/search/object_search.h"
#include "tides/current_predictor.h"
#include "tides/tide_predictor.h"

/** The maps that the build makes, whose writer shares no code with the reader. */
namespace {

const tMercatorPoint kNewport(tLatLon::Degrees(41.48, -71.33));

class FactoryMaps : public tMapTest {
 protected:
  FactoryMaps() {
    bench::AddFactoryFiles(Folder());
    Rescan();
  }
};

}  // namespace

TEST_F(FactoryMaps, EveryRunIsReadToItsLastByteAndEveryTileDecoded) {
  ASSERT_EQ(Catalogue().atlases.size(), 2u);
  std::set<int> codings;
  for (const tRef<tAT5Library>& map : Catalogue().atlases) {
    tAT5Reader in;
    map->OpenReader(in);
    const auto readAll = [&]<class T>(const tAT5Run& run, const T* pattern) {
      if (!pattern) return;
      T feature = *pattern;
      for (in.SeekTo(run.position); in.IsGood() && in.Position() < run.position + run.length;) {
        map->ReadFeature(in, feature);
      }
      EXPECT_EQ(in.Position(), run.position + run.length) << run.definition->subcategory;
      if constexpr (std::is_same_v<T, tAT5RasterTile>) {
        if (!codings.insert(feature.coding).second) return;
        DecodeRasterTile(feature);
        EXPECT_GT(
            std::set(feature.samples.Get(), feature.samples.Get() + feature.samples.Size()).size(),
            1u);
      }
    };
    for (const tAT5Section& section : map->sections) {
      tAT5GridWalk walk(*map, in);
      walk.isWanted = [](auto&) { return true; };
      walk.visit = [&](const tAT5Block& block) {
        for (const tAT5Run& run : block.runs) {
          readAll(run, run.definition->Template<tAT5PointFeature>());
          readAll(run, run.definition->Template<tAT5RoadFeature>());
          readAll(run, run.definition->Template<tAT5AreaFeature>());
          readAll(run, run.definition->Template<tAT5RasterTile>());
        }
        return !HasFailure();
      };
      walk.Walk(section);
    }
  }
  EXPECT_THAT(codings,
              testing::IsSupersetOf({tAT5RasterTile::kJpeg2000, tAT5RasterTile::kHuffman}));
}

TEST_F(FactoryMaps, WhatLiesNearIsFoundAgainAndItsStationsPredict) {
  std::set<tMapObjectKind> kinds;
  SearchAllRings(
      {.centre = kNewport, .mostNm = 25, .onResult = [&](const tRef<tAT5InfoRecord>& info) {
         const bool isFirst = kinds.insert(info->kind).second;
         EXPECT_TRUE(SearchObjectAtPoint(info->position, info->name)) << info->name;
         const auto* station = dynamic_cast<const tStationInfo*>(info.Get());
         if (!station || !isFirst) return kWholeWorldNm;
         constexpr tTideTime kIn2026 = 26 * 366 * 86400;
         EXPECT_TRUE(
             info->kind == tMapObjectKind::TideStation
                 ? station->source->ReadTidePredictor(2026)->GetTideAt(kIn2026).has_value()
                 : station->source->ReadCurrentPredictor(2026)->GetCurrentAt(kIn2026).has_value());
         return kWholeWorldNm;
       }});
  using enum tMapObjectKind;
  EXPECT_THAT(kinds, ElementsAre(Point, Exit, TideStation, CurrentStation));
}
