// Drives without a FAT: the block store, and those that show files of the PC.

#include <gmock/gmock.h>

#include "storage/background_map_volume.h"
#include "storage/fat_volume.h"
#include "storage/file_type.h"
#include "storage/internal_flash_volume.h"
#include "storage/map_directory_volume.h"
#include "storage/registry_volume.h"
#include "storage/single_file_volume.h"
#include "volume_bench.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class BlockStore : public tVolumeBench {
 protected:
  void SetUp() override {
    InsertCard("", 1);
    Check();
    ASSERT_EQ(VolumeManager().FormatBlockStore(0, "Small"), tVolumeResult::Done);
  }
  /** Changes bytes of the card while it is out of the slot. */
  void Damage(int64_t offset, const std::string& bytes) {
    std::filesystem::rename(image, folder + "/out");
    Check();
    std::fstream(folder + "/out", std::ios::in | std::ios::out | std::ios::binary).seekp(offset)
        << bytes;
    std::filesystem::rename(folder + "/out", image);
    Check();
  }
};

TEST_F(BlockStore, KeepsFilesLikeAnyCard) {
  const tVolumeInfo empty = VolumeManager().Volume(0)->GetInfo();
  EXPECT_EQ(empty.fileSystem, tFileSystem::BlockStore);
  EXPECT_EQ(empty.maxFiles, 30);
  EXPECT_EQ(empty.freeBytes, (128 - 2) * 8192);
  EXPECT_EQ(VolumeManager().Volume(0)->GetLabel(), "Small");
  const std::string content = Noise(30'000, 1);
  const int32_t first = MakeFile("First.usr", content);
  const int32_t second = MakeFile("Second", "x");
  tFileWriter more;
  EXPECT_TRUE(more.OpenExisting(first) && Write(more, content) && more.Close());
  EXPECT_EQ(VolumeManager().RenameFile(second, "Third"), tVolumeResult::Done);
  MakeFile("Gone", "y");
  EXPECT_EQ(VolumeManager().DeleteFile(IdOf("Gone")), tVolumeResult::Done);

  Damage(100, "the first copy of the directory");
  EXPECT_THAT(Names(0), ElementsAre("First.usr", "Third"));
  EXPECT_TRUE(Content(IdOf("First.usr")) == content + content);
  EXPECT_EQ(VolumeManager().Volume(0)->GetInfo().freeBytes, (126 - 9) * 8192);
  Damage(8192, "and the second");
  EXPECT_FALSE(Drive(0).IsMounted());
}

TEST_F(BlockStore, IsFullWhenItSaysSo) {
  tFileWriter writer;
  ASSERT_EQ(writer.Create(0, {.name = "log"}), tVolumeResult::Done);
  EXPECT_TRUE(Write(writer, std::string(126 * 8192, 'x')));
  EXPECT_TRUE(writer.Close());
  EXPECT_EQ(writer.Create(0, {.name = "more"}), tVolumeResult::Full);
  EXPECT_TRUE(writer.OpenExisting(IdOf("log")));
  EXPECT_TRUE(Write(writer, "x"));
  EXPECT_FALSE(writer.Close());
  EXPECT_EQ(VolumeManager().FormatVolume(0, "fat"), tVolumeResult::Done);
  EXPECT_EQ(VolumeManager().Volume(0)->GetInfo().fileSystem, tFileSystem::Fat);
}

class PcDrive : public tVolumeBench {
 protected:
  std::string Unit(const char* name) { return HostFiles().folder + "/" + name; }
  static void Save(const std::string& path, const std::string& content) {
    std::ofstream(path, std::ios::binary) << content;
  }
  static std::string ReadFrom(tVolume& volume, const char* name, int count = 5) {
    for (const auto& [id, file] : volume.Files()) {
      std::vector<uint8_t> bytes(static_cast<size_t>(count));
      if (file.name == name && volume.Read(*volume.Find(id), 0, bytes))
        return {bytes.begin(), bytes.end()};
    }
    return "nothing";
  }
};

TEST_F(PcDrive, MapsInTheirFolderShowAtOnce) {
  EXPECT_FALSE(Drive(1).IsPresent());
  std::filesystem::create_directories(Unit("Maps0/thalasso/CHARTS"));
  Save(Unit("Maps0/Lake.at5"), "water");
  Save(Unit("Maps0/._Lake.at5"), "a note of a Mac");
  Check();
  EXPECT_THAT(Names(1), ElementsAre("Lake.at5"));
  Save(Unit("Maps0/thalasso/CHARTS/north.nv2"), "rocks");
  Check();
  EXPECT_THAT(Names(1), ElementsAre("Lake.at5", "north.nv2"));
  EXPECT_EQ(Content(tFileReader::FindFileId(1, "north.nv2")), "rocks");
  Save(Unit("Maps0/thalasso/CHARTS/north.nv2"), "rocks, and the rest of it");
  Check();
  EXPECT_EQ(Content(tFileReader::FindFileId(1, "north.nv2")), "rocks, and the rest of it");
  EXPECT_EQ(tFileWriter().Create(1, {.name = "x"}), tVolumeResult::NoVolume);
  std::filesystem::remove_all(Unit("Maps0"));
  Check();
  EXPECT_FALSE(Drive(1).IsPresent());
}

TEST_F(PcDrive, SticksTakeFiles) {
  tMapDirectoryVolume stick(2, folder, tMapDirectoryVolume::tUse::Stick);
  stick.Mount();
  EXPECT_GT(stick.GetInfo().freeBytes, 0);
  const int32_t before = stick.GetMediaId();
  int32_t id = -1;
  ASSERT_EQ(stick.CreateFile({.name = "a.nv2", .fileType = kChartFile}, id), tVolumeResult::Done);
  EXPECT_TRUE(stick.Write(*stick.Find(id), 0, std::vector<uint8_t>(3, 'x')));
  EXPECT_TRUE(stick.CloseWriting(*stick.Find(id)));
  EXPECT_EQ(stick.GetMediaId(), before);
  EXPECT_EQ(stick.CreateFile({.name = "a.nv2", .fileType = kChartFile}, id),
            tVolumeResult::NameTaken);
  EXPECT_EQ(std::filesystem::file_size(folder + "/Thalasso/Charts/a.nv2"), 3u);
}

TEST_F(PcDrive, AStickIsCalledAsItsFolderHoweverThatIsWritten) {
  for (const char* folder : {"/media/stick", "/media/stick/"}) {
    tMapDirectoryVolume stick(2, folder, tMapDirectoryVolume::tUse::Stick);
    EXPECT_EQ(stick.GetLabel(), "stick");
  }
}

TEST_F(PcDrive, WhatThePcPutsOnAStickShowsAtOnce) {
  std::filesystem::create_directory(Unit("stick"));
  Save(Unit("stick/trip.gpx"), "trip");
  Check();
  EXPECT_THAT(Names(2), ElementsAre("trip.gpx"));
  const int32_t trip = tFileReader::FindFileId(2, "trip.gpx");
  EXPECT_EQ(Content(trip), "trip");
  tFileWriter log;
  ASSERT_EQ(log.Create(2, {.name = "log"}), tVolumeResult::Done);
  Run("sleep 0.02");
  Save(Unit("stick/new.gpx"), "way");
  Save(Unit("stick/next"), "TRIP");
  std::filesystem::rename(Unit("stick/next"), Unit("stick/trip.gpx"));
  Check();
  EXPECT_THAT(Names(2), ElementsAre("log", "new.gpx", "trip.gpx"));
  EXPECT_EQ(tFileReader::FindFileId(2, "trip.gpx"), trip);
  EXPECT_EQ(Content(trip), "TRIP");
  EXPECT_TRUE(Write(log, "depths") && log.Close());
  EXPECT_EQ(Content(log.FileId()), "depths");
  std::filesystem::remove_all(Unit("stick"));
}

TEST_F(PcDrive, WritingGoesOnAtTheEndOfAFileOnAStick) {
  std::filesystem::create_directory(Unit("stick"));
  Check();
  const std::string content = Noise(11'000, 1);
  tFileWriter writer;
  ASSERT_EQ(writer.Create(2, {.name = "log"}), tVolumeResult::Done);
  EXPECT_TRUE(Write(writer, content.substr(0, 1000)) && writer.Reopen());
  EXPECT_TRUE(Write(writer, content.substr(1000)) && writer.Close());
  EXPECT_TRUE(Content(writer.FileId()) == content);
  EXPECT_TRUE(writer.OpenExisting(writer.FileId()) && Write(writer, "end") && writer.Close());
  EXPECT_TRUE(Content(writer.FileId()) == content + "end");
  std::filesystem::remove_all(Unit("stick"));
}

TEST_F(PcDrive, BuiltInMapsComeFromTheirContainer) {
  tBackgroundMapVolume rom(0, 3);
  rom.Mount();
  EXPECT_FALSE(rom.IsPresent());
  std::string container(600, '.');
  container.replace(0, 2, "\xA5\x5A");
  container.replace(10, 4, std::string("\3\0..", 4));
  container.replace(14, 10, std::string("\0\2\0\0\5\0\0\0\5\0", 10));
  container.replace(24, 10, std::string("\5\2\0\0\4\0\0\0\xD0\7", 10));
  container.replace(34, 10, std::string("\5\2\0\0\4\xFF\0\0\xD0\7", 10));  // beyond the end
  container.replace(512, 9, "coastfish");
  Save(Unit("BackGroundMap220.sp0"), container);
  rom.Mount();
  EXPECT_EQ(rom.Files().size(), 2u);
  EXPECT_EQ(ReadFrom(rom, "Background Map.bt5"), "coast");
  EXPECT_EQ(ReadFrom(rom, "Demo Sonar Chart.blg", 4), "fish");
  std::filesystem::remove(Unit("BackGroundMap220.sp0"));
}

TEST_F(PcDrive, TheInternalFlashTakesWholeFilesOnly) {
  tInternalFlashVolume flash(0, 2);
  flash.Mount();
  int32_t id = -1;
  const tNewFile program{.name = "new", .fileType = kProgramFile, .size = 5};
  EXPECT_EQ(flash.CreateFile(program, id), tVolumeResult::ReadOnly);
  EXPECT_FALSE(flash.UnlockWrites(1));
  EXPECT_TRUE(flash.UnlockWrites(tInternalFlashVolume::kUnlockNumber));
  for (const std::string text : {"steer", "cut"}) {
    ASSERT_EQ(flash.CreateFile(program, id), tVolumeResult::Done);
    tStoredFile& file = *flash.Find(id);
    EXPECT_TRUE(flash.Write(file, 0, {reinterpret_cast<const uint8_t*>(text.data()), text.size()}));
    file.size = int32_t(text.size());
    EXPECT_EQ(flash.CloseWriting(file), text == "steer");
    file.busy = false;
  }
  ASSERT_EQ(flash.CreateFile({.name = "boot", .fileType = kFirstBootFile, .size = 4}, id),
            tVolumeResult::Done);
  EXPECT_TRUE(flash.Write(*flash.Find(id), 0, std::vector<uint8_t>(4, 'b')));
  flash.Find(id)->size = 4;
  EXPECT_TRUE(flash.CloseWriting(*flash.Find(id)));
  EXPECT_FALSE(flash.Write(*flash.Find(id), 0x20000, std::vector<uint8_t>(1)));
  EXPECT_EQ(ReadFrom(flash, "Main Program.vap"), "steer");
  EXPECT_EQ(ReadFrom(flash, "Boot 1.bt1", 4), "bbbb");
}

TEST_F(PcDrive, FilesFromAnywhereAreNamedInAList) {
  tRegistryVolume registry(2);
  EXPECT_FALSE(registry.IsMediaPresent());
  Save(folder + "/Demo.slg", "depth");
  Save(folder + "/list", folder + "/demo.SLG\r\n\r\n" + folder + "/missing");
  tRegistryVolume::SetRegistryList(folder + "/list");
  EXPECT_TRUE(registry.IsMediaPresent());
  registry.Mount();
  EXPECT_EQ(registry.Files().size(), 2u);
  EXPECT_EQ(ReadFrom(registry, "Demo.slg"), "depth");
  EXPECT_EQ(ReadFrom(registry, "missing"), "nothing");
  tRegistryVolume::SetRegistryList("");

  tSingleFileVolume single(2);
  single.Mount();
  EXPECT_THAT(single.Files(), IsEmpty());
  const int32_t before = single.GetMediaId();
  single.SelectFile(folder + "/Demo.slg");
  EXPECT_NE(single.GetMediaId(), before);
  single.Mount();
  EXPECT_EQ(ReadFrom(single, "Demo.slg"), "depth");
}

}  // namespace
