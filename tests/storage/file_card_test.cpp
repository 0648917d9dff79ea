#include "storage/devices/file_card.h"

#include "core/trace.h"
#include "fat_card.h"

namespace {

class FileCard : public tFatCard {
 protected:
  ~FileCard() override { FatAttach(0, nullptr); }

  /** What the instrument does every second while it knows of no card. */
  bool Start(tFileCard& started) {
    if (!started.IsMediaPresent()) return false;
    started.StartMedia();
    FatAttach(0, &started);
    return started.GetSectorCount() > 0;
  }

  tFileCard card{0, image};
};

TEST_F(FileCard, ComesAndGoesWithItsFile) {
  EXPECT_FALSE(Start(card));
  MakeImage(4 << 20);
  ASSERT_TRUE(Start(card));
  EXPECT_TRUE(FatReformat(0) && WriteCardFile("A:\\x", "first"));
  const int32_t first = card.GetMediaId();
  EXPECT_EQ(card.GetMediaId(), first);  // though it was written to

  for (const char* change : {"cp %I %D/other; mv %D/other %I", "sleep 0.02; touch %I"}) {
    Run(change);
    EXPECT_NE(card.GetMediaId(), first) << change;
    EXPECT_EQ(card.WriteSectors(0, std::vector<uint8_t>(512).data(), 1), 0) << change;
    ASSERT_TRUE(Start(card));
    EXPECT_NE(card.GetMediaId(), first) << change;
    EXPECT_EQ(ReadCardFile("A:\\x"), "first");
  }
  std::filesystem::remove(image);
  EXPECT_EQ(card.GetMediaId(), -1);
  EXPECT_FALSE(Start(card));
}

TEST_F(FileCard, ServesOneInstrumentAndTellsTheOtherOnce) {
  MakeImage(4 << 20);
  ASSERT_TRUE(Start(card));
  tFileCard second(0, image);
  testing::internal::CaptureStderr();
  for (int i = 0; i < 3; i++) EXPECT_FALSE(Start(second));
  const std::string told = testing::internal::GetCapturedStderr();
  EXPECT_EQ(told, image + " does not open: another unit uses it, so the card's slot is empty\n");
  EXPECT_EQ(TraceLine(0) + '\n', told);
}

TEST_F(FileCard, HoldsAsMuchAsPresentDayCards) {
  for (const int gigabytes : {5, 128}) {
    MakeImage(gigabytes * int64_t(1'000'000'000));
    ASSERT_TRUE(Start(card));
    EXPECT_TRUE(FatFormatDrive(0, 0) && WriteCardFile("A:\\x", Noise(100'000, 1)));
    EXPECT_GT(FatFreeSpace(0), gigabytes * int64_t(990'000'000));
    EXPECT_TRUE(FatRelease(0));
    EXPECT_EQ(ReadCardFile("A:\\x"), Noise(100'000, 1));
    Run("fsck.fat -n %I");
  }
}

}  // namespace
