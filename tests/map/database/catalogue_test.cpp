#include "core/date_time.h"
#include "core/first_settings.h"
#include "map/database/database_proxy.h"
#include "map/database/map_test.h"
#include "map/database/road_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

class MapCatalogue : public tMapTest {
 protected:
  static tTestMap Named(const std::string& name, int priority = 1000) {
    tTestMap map = village::Square(name, {-100, -100, 100, 100}, kRed);
    map.priority = priority;
    return map;
  }
  static tTestMap Edition(const std::string& text) {
    tTestMap map = Named(text);
    map.versionText = text;
    map.sections[0].flags |= tAT5Section::kVersioned;
    return map;
  }
};

}  // namespace

TEST_F(MapCatalogue, EveryVersionIsOpenedDrawnAndListed) {
  for (int version = 2; version <= 10; ++version) {
    SCOPED_TRACE(version);
    Load({village::Map(version)});
    const tPicture picture(ViewOf({}, 1));
    EXPECT_EQ(picture.ColourAt(-150, 50), village::kWater);
    EXPECT_EQ(picture.Ask({200, 0}).name.FindString("N Main St"), 3);
    EXPECT_EQ(GetRoadName(0, 2), version >= 3 ? "I-95" : "");
    const tDatabaseProxy maps;
    EXPECT_TRUE(maps.HasAddressData());
    EXPECT_EQ(maps.CountNameMatches("Things", "Shops", true, "ba*"), 2);
    EXPECT_EQ(maps.CountNameMatches("Things", "", false, "Bank"), 1);
    EXPECT_EQ(maps.CountNameMatches("Things", "", false, "Ban"), 0);
    EXPECT_EQ(maps.CountNameMatches("Things", "Exits", true, "B*"), 0);
  }
}

TEST_F(MapCatalogue, DamagedMapsAreLeftOutAndTheOthersOrderedByPriority) {
  std::string badSum = Named("bad sum").Bytes();
  badSum[6] ^= 1;
  tTestMap tooNew = Named("too new"), noDefinitions = Named("no definitions");
  tooNew.version = 11;
  noDefinitions.definitions.clear();
  Load({Named("low", 5), tooNew, Named("high", 2000), noDefinitions, Named("usual")});
  PutFile("sum.at5", badSum);
  PutFile("cut.at5", Named("cut").Bytes().substr(0, 230));
  PutFile("no map.txt", Named("text").Bytes());
  PutFile("only built in.bt5", Named("background").Bytes());
  Rescan();
  EXPECT_THAT(MapNames(), ElementsAre("high", "usual", "low"));
  EXPECT_EQ(Catalogue().Find(2)->index, 2);
}

TEST_F(MapCatalogue, OnlyTheNewestEditionStaysAndItRetiresOtherStreetLists) {
  Load({Edition("1001~1~1~2005"), Edition("1003~13~40~2007"), Edition("1002~1~1~2006"),
        village::Map()});
  EXPECT_THAT(MapNames(), testing::UnorderedElementsAre("1003~13~40~2007", "Test"));
  const tDateTime date(Catalogue().newestMapDate.value());
  EXPECT_EQ(std::tuple(date.day, date.month, date.year), std::tuple(1, 1, 2007));
  for (const auto& library : Catalogue().atlases)
    EXPECT_EQ(library->streets.count, library->isVersioned);
}

TEST_F(MapCatalogue, OfTwoFilesOfOneMapTheNewerCounts) {
  const auto town = [](int east) { return village::Square("Town", {-100, -100, 100, east}, kRed); };
  for (const int newer : {0, 1}) {
    Load({town(100), town(105), town(500)});
    const auto path = [](int map) { return Folder() / "Maps0" / (std::to_string(map) + ".at5"); };
    std::filesystem::last_write_time(
        path(1 - newer), std::filesystem::last_write_time(path(newer)) - std::chrono::hours(24));
    Rescan();
    EXPECT_EQ(Catalogue().atlases.size(), 2u) << "and the district beside it";
    EXPECT_TRUE(std::ranges::any_of(Catalogue().atlases, [&](const auto& map) {
      return map->place.x1 == (newer == 0 ? 100 : 105);
    }));
  }
}

TEST_F(MapCatalogue, MapsShareDefinitionsOfOneNameButNotAfterTheyAreGone) {
  tTestMap second = village::Square("same", {-100, 100, 100, 300}, kGreen);
  Load({Named("same", 2000), second});
  ASSERT_EQ(Catalogue().atlases.size(), 2u);
  EXPECT_EQ(Catalogue().Find(0)->FindDefinition(0), Catalogue().Find(1)->FindDefinition(0));
  Load({second});
  EXPECT_EQ(tPicture(ViewOf({}, 1)).ColourAt(200, 0), kGreen);
}

TEST_F(MapCatalogue, ACompanionFileGivesTheLookUnlessItIsDamagedOrAnothers) {
  const tTestMap companion = village::Square("map", {-100, -100, 100, 100}, kGreen);
  const struct {
    std::string bytes;
    int colour;
  } cases[] = {{companion.Bytes(), kGreen},
               {companion.Bytes().substr(0, 230), kRed},
               {village::Square("other", {-100, -100, 100, 100}, kGreen).Bytes(), kRed}};
  for (const auto& c : cases) {
    Load({Named("map")});
    PutFile("0.hdr", c.bytes);
    Rescan();
    ASSERT_THAT(MapNames(), ElementsAre("map"));
    EXPECT_EQ(Catalogue().Find(0)->TemplateOf<tAT5AreaFeature>(0)->styles[0].look.colour, c.colour);
  }
}

TEST_F(MapCatalogue, TheBuiltInMapGivesWayToBetterOnesAndToTheUsersChoice) {
  Load({village::Square("card", {-100, -100, 100, 100}, kGreen)});
  PutFile("../BackGroundMap220.sp0",
          village::Square("BakRom1", {-200, -200, 200, 200}, kRed).Bytes());
  Rescan();
  ASSERT_THAT(MapNames(), ElementsAre("card", "BakRom1"));
  EXPECT_TRUE(Catalogue().Find(1)->isBackgroundMap);
  const tPicture both(ViewOf({}, 1));
  EXPECT_EQ(both.ColourAt(0, 0), kGreen);
  EXPECT_EQ(both.Count(kRed), 0);

  ChangeMapData([](tMapData& data) { data.source = kCardMaps; });
  Rescan();
  EXPECT_THAT(MapNames(), ElementsAre("card"));
}

TEST_F(MapCatalogue, TooManyLayersCostOnlyTheLastOnes) {
  tTestMap map = Named("map");
  for (int i = 0; i < 70; ++i)
    map.definitions.push_back(village::AreaDefinition(std::to_string(i), 101 + i, kRed));
  Load({map});
  EXPECT_EQ(Catalogue().drawLayers.size(), 60u);
  EXPECT_EQ(tPicture(ViewOf({}, 1)).ColourAt(0, 0), kRed);
}

TEST_F(MapCatalogue, NoticesComeByImportanceAndOnceEach) {
  tTestMap one = Named("one"), other = Named("other");
  one.notices = {{1, "Last"}, {5, "Not for navigation"}};
  other.notices = {{5, "Not for navigation"}, {9, "First"}};
  Load({one, other});
  EXPECT_EQ(Catalogue().ReadNotices(), "First\nNot for navigation\nLast");
}

TEST_F(MapCatalogue, TheSearchIndexFileTellsTheRegion) {
  PutFile("old.bin", tBytes().U32(20).Text("V1.1.0").Text("AMERICA").U32(0, 7));
  PutFile("names.bin", tBytes().U32(26).Text("V1.2.0").Text("WESTERN EUROPE").U32(7));
  Rescan();
  EXPECT_TRUE(Catalogue().hasEuropeRegion && !Catalogue().hasOtherRegion &&
              FirstSettings().europeanUnits);
  EXPECT_EQ(Catalogue().searchIndex.value().count, 7);
  Load({});
  EXPECT_TRUE(Catalogue().hasOtherRegion && !Catalogue().searchIndex &&
              !FirstSettings().europeanUnits);
}

TEST_F(MapCatalogue, LayersStartAsTheMapSaysAndThenFollowTheUser) {
  const struct {
    const char *group, *layer;
    int show, flags;
  } cases[] = {{"Water", "Ponds", 0, 3},    {"Water", "Chart Borders", 0, 2},
               {"Water", "Weed", 0x10, 2},  {"Hunting Grounds", "Deer", 0, 2},
               {"Hunt", "Fox", 0, 3},       {"Photos", "Earth", 2, 2},
               {"Water", "Secret", 1, 0},   {"", "Paper", 2, 3},
               {"Aviation", "Strips", 0, 2}};
  tTestMap map = Named("map");
  map.definitions.clear();
  std::vector<std::uint8_t> flags;
  for (const auto& c : cases) {
    map.definitions.push_back(village::AreaDefinition(c.layer, 100, kRed));
    map.definitions.back().group = c.group;
    map.definitions.back().show = c.show;
    flags.push_back(std::uint8_t(c.flags));
  }
  Load({map});
  EXPECT_EQ(Catalogue().Find(0)->layerFlags, flags);

  const tDataStorageProxy store;
  store->SetLayerVisible("Water", "Ponds", false);
  for (const char* group : {"Photos", "Aviation"}) store->SetLayerGroupVisible(group, true);
  MapDatabase().RescanLayers();
  flags[0] = 2, flags[5] = 3;
  EXPECT_EQ(Catalogue().Find(0)->layerFlags, flags)
      << "only those who fly keep their aviation layers";
  EXPECT_EQ(tPicture(ViewOf({}, 1)).Count(kRed), 0);

  Load({});
  EXPECT_EQ(store->GetLayerState("Water", "Ponds"), (tMapLayer{"Ponds", false, false, false}));
}
