#include <gtest/gtest.h>

#include "kernel/host/frame_buffer.h"
#include "kernel/host/lcd.h"

TEST(Lcd, ContrastStretchesTheMiddleTones) {
  struct {
    std::int16_t level;
    std::uint8_t channel, shown;
  } const cases[] = {{5, 200, 200}, {5, 17, 17},    {15, 200, 255}, {15, 100, 72},
                     {15, 15, 15},  {15, 241, 241}, {-5, 16, 128},  {-5, 240, 128}};
  for (auto& c : cases) {
    SetLcdContrast(c.level);
    std::uint8_t r = c.channel, g = c.channel, b = 0;
    ApplyLcdContrastRgb(r, g, b);
    EXPECT_EQ(r, c.shown) << c.level << " " << int{c.channel};
    EXPECT_EQ(g, c.shown);
    EXPECT_EQ(b, 0);
  }
  SetLcdContrast(5);
}

TEST(FrameBuffer, ShowsWhatWasPresentedAndNotWhatIsBeingDrawn) {
  int frames = 0;
  WatchFrames([&] { ++frames; });
  PresentFrame(tFrame(kScreenPixels, 0x7C00).data());
  EXPECT_EQ(GetFrameBufferPixels()[kScreenPixels - 1], 0x7C00);

  GetFrameBufferPixels()[0] = 0x1F;
  EXPECT_EQ(ShownFrame()[0], 0x7C00);
  PresentFrame(GetFrameBufferPixels());
  EXPECT_EQ(ShownFrame()[0], 0x1F);

  SetLcdDisplayPower(false);
  EXPECT_EQ(ShownFrame(), tFrame(kScreenPixels, 0));
  SetLcdDisplayPower(true);
  EXPECT_EQ(ShownFrame()[0], 0x1F);
  EXPECT_EQ(frames, 4);
  WatchFrames(nullptr);
}
