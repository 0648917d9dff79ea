// The drives as other tasks see them, with the tasks of the service running.

#include <gmock/gmock.h>

#include "bench/task_bench.h"
#include "kernel/task.h"
#include "storage/flash_jobs.h"
#include "storage/flash_proxy.h"
#include "storage/flash_task.h"
#include "volume_bench.h"

using testing::ElementsAre;

namespace {

const bench::tServices kServices = {{"Flash", 145, tTaskRow::Task, FlashMain},
                                    {"FlashProgrammer", 90, tTaskRow::Task, FlashProgrammerMain}};

class FlashService : public tVolumeBench {
 protected:
  void SetUp() override {
    bench::Wait(0);
    InsertCard("-F 12 -n CARD", 1);
    std::filesystem::create_directories(maps);
    Check();
  }
  ~FlashService() override { std::filesystem::remove_all(maps); }

  /** Puts a file into drive B; its id. */
  int32_t AddMap(int bytes, const std::string& name = "Lake.at5") {
    std::ofstream(maps + '/' + name, std::ios::binary) << Noise(size_t(bytes), 1);
    Check();
    return tFileReader::FindFileId(1, name);
  }

  struct tCopied {
    std::vector<int> steps;
    tVolumeResult result = tVolumeResult::Busy;
  };
  /** Copies to the card, and calls `meanwhile` after the first piece. */
  tCopied Copy(
      int32_t file, std::function<void()> meanwhile = [] {}) {
    tCopied copied;
    bench::Run([&] {
      tMailbox mailbox;
      int32_t copy = -1;
      ASSERT_EQ(tFlashProxy().CopyFile(file, 0, mailbox.Address(), copy), tVolumeResult::Done);
      for (bool ended = false; !ended;) {
        mailbox.WaitForMail();
        const auto message = mailbox.GetMail();
        const auto& progress = message->As<tCopyProgressMessage>();
        EXPECT_EQ(progress.fileId, copy);
        if (copied.steps.empty()) meanwhile();
        copied.steps.push_back(progress.copied);
        copied.result = progress.result;
        ended = progress.ended;
      }
    });
    return copied;
  }

  const std::string maps = HostFiles().folder + "/Maps0";
};

TEST_F(FlashService, TellsOfCardsAndFiles) {
  std::vector<std::string> news;
  bench::Run([&] {
    tMailbox mailbox;
    tFlashProxy flash;
    flash.RegisterFileListener(1, mailbox.Address());
    flash.RegisterVolumeListener(2, mailbox.Address());
    flash.RegisterRemovalListener(3, mailbox.Address());
    Run("mcopy -i %I /etc/hostname ::");
    TaskSleep(2000);
    std::filesystem::remove(image);
    TaskSleep(2000);
    while (const auto message = mailbox.GetMail()) {
      const auto& notice = message->As<tFlashNotice>();
      news.push_back(std::to_string(notice.code) + ":" + std::to_string(notice.tag) + ":" +
                     std::to_string(notice.volume));
    }
    flash.UnregisterFileListener(1, mailbox.Address());
    flash.UnregisterVolumeListener(2, mailbox.Address());
    flash.UnregisterRemovalListener(3, mailbox.Address());
  });
  // What is there, then a card that somebody has written to, then none.
  EXPECT_THAT(news, ElementsAre("14:1:-1", "20:2:0", "20:2:1", "23:3:0", "20:2:0", "14:1:-1",
                                "14:1:-1", "23:3:0"));
}

TEST_F(FlashService, CopiesWithProgress) {
  const tCopied copied = Copy(AddMap(65'540, "Lake, north.at5"));
  EXPECT_THAT(copied.steps, ElementsAre(32'768, 65'536, 65'540));
  EXPECT_EQ(copied.result, tVolumeResult::Done);
  EXPECT_TRUE(ReadCardFile("A:\\Lake_ north.at5") == Noise(65'540, 1));
}

TEST_F(FlashService, ACopyThatFailsLeavesNothing) {
  int32_t map = AddMap(600'000);
  const tCopied full = Copy(map, [] {
    tFileWriter other;  // takes the room that the copy was promised
    EXPECT_EQ(other.Create(0, {.name = "other"}), tVolumeResult::Done);
    Write(other, std::string(500'000, 'x'));
    EXPECT_TRUE(other.Close());
  });
  EXPECT_EQ(full.result, tVolumeResult::Failed);
  EXPECT_LT(full.steps.back(), 600'000);
  EXPECT_THAT(Names(0), ElementsAre("Other"));
  const auto tryCopy = [&] {
    int32_t copy;
    return tFlashProxy().CopyFile(map, 0, {}, copy);
  };
  EXPECT_EQ(tryCopy(), tVolumeResult::Full);
  std::filesystem::resize_file(maps + "/Lake.at5", int64_t(3) << 30);
  EXPECT_EQ(tryCopy(), tVolumeResult::TooLong);
  std::filesystem::resize_file(maps + "/Lake.at5", 600'000);

  InsertCard("-F 12", 1);
  Check();
  map = tFileReader::FindFileId(1, "Lake.at5");  // another one when the clock has gone on a second
  EXPECT_EQ(Copy(map, [&] { std::filesystem::remove(image); }).result, tVolumeResult::Failed);
  InsertCard("-F 12", 1);
  Check();
  const auto damage = [&] { std::filesystem::resize_file(maps + "/Lake.at5", 100'000); };
  EXPECT_EQ(Copy(map, damage).result, tVolumeResult::Failed);
  EXPECT_THAT(Names(0), ElementsAre());
}

TEST_F(FlashService, WritesFilesInTheBackground) {
  Check();
  const std::vector<uint8_t> piece(1000, 'x');
  bench::Run([&] {
    tFlashProxy flash;
    int32_t file = -1;
    ASSERT_EQ(flash.CreateFile(0, {.name = "log", .size = 20'000}, file), tVolumeResult::Done);
    for (int i = 0; i < 20; i++) EXPECT_EQ(flash.WriteData(file, piece), tVolumeResult::Done);
    EXPECT_EQ(flash.DeleteFile(file), tVolumeResult::Busy);
    EXPECT_EQ(flash.CloseWriter(file), tVolumeResult::Done);
    EXPECT_EQ(flash.CloseWriter(file), tVolumeResult::NoFile);
    EXPECT_EQ(flash.WriteData(file, piece), tVolumeResult::NoFile);
    EXPECT_EQ(flash.GetFileInfoById(file).size, 20'000);
    EXPECT_EQ(flash.ReadFileRange(file, 19'990, 100), std::vector<uint8_t>(10, 'x'));
    EXPECT_TRUE(flash.ReadFileRange(file, 20'000, 1).empty());
    EXPECT_EQ(flash.GetFileInfo(flash.GetFileCount() - 1).name, "Log");
    EXPECT_EQ(flash.GetFileInfo(flash.GetFileCount()).fileId, tFileInfo::kNoFile);

    EXPECT_EQ(flash.CreateFile(2, {.name = "x", .size = 1}, file), tVolumeResult::NoVolume);
    EXPECT_EQ(flash.CreateFile(0, {.name = "x", .size = 1 << 20}, file), tVolumeResult::Full);
    ASSERT_EQ(flash.CreateFile(0, {.name = "cut"}, file), tVolumeResult::Done);
    EXPECT_EQ(flash.WriteData(file, std::vector<uint8_t>(2'000'000)), tVolumeResult::Done);
    EXPECT_EQ(flash.CloseWriter(file), tVolumeResult::Failed);
  });
}

}  // namespace
