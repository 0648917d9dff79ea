#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

#include "bench/project_file.h"
#include "graphics/display.h"
#include "graphics/pictures/picture.h"
#include "graphics/shown_picture.h"

namespace {

std::vector<std::uint8_t> File(const std::string& name) {
  std::ifstream in(bench::ProjectFile("tests/fuzz/seeds/") + name, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

TEST(Pictures, AMovingGifGivesEachFrameWhole) {
  const auto frames = ReadPicture(File("FuzzGif/moving.gif"));
  ASSERT_EQ(frames.size(), 2u);
  const auto& [disc, delay] = frames[0];
  EXPECT_EQ(disc.Size(), (tSize{20, 20}));
  EXPECT_EQ(delay, 100);
  EXPECT_EQ(disc.Row(10)[10], PackRgb({255, 0, 0}));
  EXPECT_EQ(disc.Row(0)[0], kTransparentPixel);
  // The first frame is cleared before the second comes.
  const tPixmap& bar = frames[1].pixels;
  EXPECT_EQ(bar.Row(6)[8], PackRgb({0, 255, 0}));
  EXPECT_EQ(bar.Row(14)[10], kTransparentPixel);
}

TEST(Pictures, JpegShrinksToFitButNeverGrows) {
  const auto file = File("FuzzJpeg/plain.jpg");  // 40 x 30, from orange down to dark blue
  struct {
    tSize room, size;
  } const cases[] = {
      {{}, {40, 30}}, {{20, 20}, {20, 15}}, {{7, 100}, {7, 5}}, {{400, 300}, {40, 30}}};
  for (const auto& c : cases) {
    const tPixmap picture = DecodeJpegMemory(file, c.room);
    ASSERT_EQ(picture.Size(), c.size);
    EXPECT_GT(UnpackRgb(picture.Row(0)[0]).red, 200);
    EXPECT_LT(UnpackRgb(picture.Row(c.size.height - 1)[c.size.width - 1]).red, 60);
  }
}

TEST(Pictures, FollowTheNight) {
  const tPixmap day({2, 1});
  day.Row(0)[0] = PackRgb({248, 120, 200});
  day.Row(0)[1] = kTransparentPixel;
  tShownPicture picture(day);
  const tDisplayMode before = tDisplay::Mode();
  tDisplay::SetMode(kNightMode);
  const tPixmap night = picture.Shown();
  const tRgb dimmed = UnpackRgb(night.Row(0)[0]);
  EXPECT_GT(dimmed.red, dimmed.green);
  EXPECT_LT(2 * dimmed.blue, dimmed.red);
  EXPECT_LT(dimmed.red, 248);
  EXPECT_EQ(night.Row(0)[1], kTransparentPixel);
  tDisplay::SetMode(before);
  EXPECT_EQ(picture.Shown().Row(0)[0], day.Row(0)[0]);
}

TEST(Pictures, BitmapsReadTopDownWhateverTheirDepth) {
  for (const char* name : {"FuzzBmp/palette.bmp", "FuzzBmp/true.bmp"}) {
    const auto frames = ReadPicture(File(name));
    ASSERT_EQ(frames.size(), 1u) << name;
    const tPixmap& picture = frames[0].pixels;
    EXPECT_EQ(picture.Size(), (tSize{9, 7}));
    for (int y = 1; y < 7; ++y) {  // from white down to black
      EXPECT_GT(picture.Row(y - 1)[4], picture.Row(y)[4]) << name << y;
    }
  }
}

TEST(Pictures, HalfAFileIsNoPicture) {
  for (const char* name : {"FuzzGif/plain.gif", "FuzzBmp/true.bmp"}) {
    auto file = File(name);
    file.resize(file.size() / 2);
    EXPECT_TRUE(ReadPicture(file).empty()) << name;
  }
  EXPECT_TRUE(ReadPicture({}).empty());
}

}  // namespace
