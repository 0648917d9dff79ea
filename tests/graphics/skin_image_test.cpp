#include "graphics/skin_image.h"

#include "bench/hand_clock.h"
#include "bench/project_file.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "storage/fat_card.h"

namespace {

class SkinImage : public tFatCard {
 protected:
  SkinImage() {
    host::SetClock(&clock);
    InsertNew(8 << 20);
  }
  ~SkinImage() override { host::SetClock(nullptr); }

  void PutOnCard(const std::string& seed, const std::string& path) {
    std::ifstream in(bench::ProjectFile("tests/fuzz/seeds/") + seed, std::ios::binary);
    ASSERT_TRUE(WriteCardFile(path, {std::istreambuf_iterator<char>(in), {}}));
  }

  tHandClock clock;
};

TEST_F(SkinImage, IsFoundInTheSkinOrWhereTheCallerSays) {
  ASSERT_TRUE(FatMkdir("A:\\Skins") && FatMkdir("A:\\Skins\\Default"));
  PutOnCard("FuzzGif/plain.gif", "A:\\Skins\\Default\\bell.gif");
  PutOnCard("FuzzBmp/true.bmp", "A:\\shop.bmp");
  tSkinImage image;
  EXPECT_TRUE(image.Load("bell.gif"));
  EXPECT_EQ(image.Width(), 24);
  EXPECT_TRUE(image.Load("shop.bmp", "A:\\"));
  EXPECT_EQ(image.Width(), 9);
  EXPECT_TRUE(image.Load("A:\\shop.bmp"));
  EXPECT_FALSE(image.Load("horn.gif"));
  EXPECT_FALSE(image.EnsureLoaded());
  EXPECT_EQ(image.Width(), 0);
}

TEST_F(SkinImage, MovesWithTheClock) {
  PutOnCard("FuzzGif/moving.gif", "A:\\moving.gif");
  tSkinImage image;
  ASSERT_TRUE(image.Load("A:\\moving.gif"));
  const tPixel first = image.Picture().Row(6)[8];
  clock.Turn(100);
  EXPECT_NE(image.Picture().Row(6)[8], first);
  clock.Turn(100);
  EXPECT_EQ(image.Picture().Row(6)[8], first);
}

}  // namespace
