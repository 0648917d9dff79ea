#include "map/database/map_test.h"
#include "map/database/poi_overlays.h"

namespace {

class MapsOnTheCard : public tMapTest {
 protected:
  static void InsertCard(const std::string& folder,
                         const std::vector<std::pair<std::string, std::string>>& files) {
    std::string script = "cd " + Folder().string() +
                         " && PATH=$PATH:/sbin:/usr/sbin && mkfs.fat -C card.img 2000 >/dev/null"
                         " && mmd -i card.img ::MapData '::MapData/ov2 bmp files'";
    for (const auto& [name, bytes] : files) {
      PutFile("../" + name, bytes);
      script += " && mcopy -i card.img " + name + " '::" + folder + "'";
    }
    ASSERT_EQ(std::system(script.c_str()), 0);
    Rescan();
  }
};

}  // namespace

TEST_F(MapsOnTheCard, ACutOneIsMissingAndAPulledCardLeavesTheOtherDrives) {
  tTestMap padded = village::Map();
  // So that its blocks are not in memory from the opening.
  padded.sections[0].grid =
      GridOf({-1000, -1000, 1000, 1000}, 1,
             {{{village::kPond, tBytes().Add(std::string(100'000, 1))},
               {village::kContour, tBytes().U8(0).U16(5).Line({{0, 0}, {99, 0}})}}});
  const std::string bytes = padded.Bytes();
  PutFile("own.at5", village::Square("own", {100, 100, 200, 200}, kLightCyan).Bytes());
  InsertCard("", {{"whole.at5", bytes}, {"cut.at5", bytes.substr(0, bytes.size() - 1)}});
  ASSERT_THAT(MapNames(), ElementsAre("Test", "own"));

  tPicture picture(ViewOf({}, 1), false);
  picture.DrawLayer(kPrepareViewLayer);
  std::filesystem::remove(Folder() / "card.img");
  for (const int layer : {100, 300, 1400}) picture.DrawLayer(layer);
  EXPECT_EQ(picture.ColourAt(150, 150), kLightCyan);

  Rescan();
  EXPECT_THAT(MapNames(), ElementsAre("own"));
}

TEST_F(MapsOnTheCard, ListsOfPointsAreDrawnFromCloseBy) {
  InsertCard("MapData/ov2 bmp files", {{"Cameras.csv", "0,0,GATSO\n"}});
  ASSERT_EQ(MapDatabase().Overlays().points.Blocks().size(), 1u);
  EXPECT_LT(tPicture(ViewOf({}, 99)).Count(kDarkGray), 800 * 600 - 20);
  EXPECT_EQ(tPicture(ViewOf({}, 101)).Count(kDarkGray), 800 * 600);
}
