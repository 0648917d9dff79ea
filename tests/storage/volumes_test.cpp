#include <gmock/gmock.h>

#include "ordinary_user.h"
#include "storage/block_cache.h"
#include "storage/card_names.h"
#include "storage/file_type.h"
#include "volume_bench.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Card : public tVolumeBench {};

TEST(FileType, FollowsTheEndOfTheName) {
  struct {
    const char* name;
    int type;
  } const cases[] = {{"CHART.NV2", kChartFile}, {"archive.tar.gz", kUnknownFile}, {"a.Mp3", 24},
                     {"a.jpeg", kUnknownFile},  {"slg", kSonarLogFile},           {"a.", 0}};
  for (const auto& c : cases) EXPECT_EQ(GetFileTypeOfName(c.name), c.type) << c.name;
}

TEST(CardNames, TakeWhatCardsCanKeep) {
  for (const char* name : {"Run 7.bin", "Straße [1]{2}.gpx", "it's.txt", "Řeka.gpx", "Карта 2.gpx"})
    EXPECT_TRUE(IsLegalCardName(name)) << name;
  for (const char* name : {"a:b", "a*b", "a/b", "a\\b", "a+b", "a?.gpx", ""})
    EXPECT_FALSE(IsLegalCardName(name)) << name;
}

TEST_F(Card, ShowsTheUsersFilesFromAllFolders) {
  InsertCard();
  Run("cd %D; mkdir -p Maps/Deep Skins/x GPSData THALASSO/CHARTS;"
      "echo hello > RUN001.BIN; cp RUN001.BIN 'Maps/Deep/inland waters.at5';"
      "cp RUN001.BIN Skins/x/a.png; cp RUN001.BIN GPSData/b.bin; cp RUN001.BIN hidden.txt;"
      "cp RUN001.BIN THALASSO/CHARTS/read.txt; cp RUN001.BIN THALASSO/CHARTS/north.nv2;"
      "cp RUN001.BIN ._RUN001.BIN; mcopy -s -i %I ._* * ::; mattrib -i %I +h ::hidden.txt");
  Check();
  EXPECT_THAT(Names(0), ElementsAre("Inland Waters.at5", "North.nv2", "Run001.bin"));
  const tVolumeInfo info = VolumeManager().Volume(0)->GetInfo();
  EXPECT_TRUE(info.present && info.mounted && info.fileSystem == tFileSystem::Fat);
  EXPECT_EQ(info.totalBytes, 16 << 20);
  EXPECT_EQ(VolumeManager().Volume(0)->GetLabel(), "Raradi");
  const tStoredFile& file = *VolumeManager().Volume(0)->Find(IdOf("Inland Waters.at5"));
  EXPECT_EQ(file.fileType, 10);
  EXPECT_EQ(file.size, 6);
  EXPECT_GT(file.time, 0);
  EXPECT_EQ(Content(file.fileId), "hello\n");
}

TEST_F(Card, ALongListLacksPicturesAndMusicRatherThanTracks) {
  for (const char* kind : {"jpg", "mp3"}) {
    InsertCard();
    Run("cd %D; mkdir -p a; for i in $(seq 1100); do echo > a/$i." + std::string(kind) +
        "; done; echo trip > trip.gpx; mcopy -s -i %I a trip.gpx ::; rm -r a");
    Check();
    EXPECT_EQ(Drive(0).Files().size(), 1024u);
    EXPECT_EQ(Content(IdOf("Trip.gpx")), "trip\n");
    MakeFile("more.gpx", "x");
    EXPECT_EQ(Drive(0).Files().size(), 1024u);
  }
}

TEST_F(Card, AFolderIsFoundBehindACollectionOfAlbums) {
  InsertCard();
  Run("cd %D; mkdir -p $(seq -f music/%.0f 1100) tracks; echo trip > tracks/trip.gpx;"
      "mcopy -s -i %I music tracks ::");
  Check();
  EXPECT_EQ(Content(IdOf("Trip.gpx")), "trip\n");
}

TEST_F(Card, AnExchangedCardIsAnotherOne) {
  InsertCard();
  Run("echo 1 > %D/one; mcopy -i %I %D/one ::");
  Check();
  const int32_t one = IdOf("One");
  tFileReader reader;
  ASSERT_TRUE(reader.Open(one));
  Run("mkfs.fat -C %D/other 4096; echo 2 > %D/two; mcopy -i %D/other %D/two ::; mv %D/other %I");
  Check();
  EXPECT_THAT(Names(0), ElementsAre("Two"));
  EXPECT_GT(IdOf("Two"), one);
  EXPECT_EQ(Read(reader, 1), std::string(1, '\0'));
  EXPECT_TRUE(reader.IsClosed());
}

TEST_F(Card, WhatOthersWriteMeanwhileIsNotDestroyed) {
  const char* const mcopy = "mcopy -i %I %D/track ::";
  const struct {
    const char* command;
    bool isCardAsked;  // for its id, which brings the new card up before the next media check
  } cases[] = {{mcopy, false}, {mcopy, true}, {"cp %D/other %I", false}};
  Run("cd %D; seq 3000 > track; mkfs.fat -C other 16384; mcopy -i other track ::");
  for (const auto& test : cases) {
    SCOPED_TRACE(std::string(test.command) + (test.isCardAsked ? ", asked" : ""));
    InsertCard();
    Check();
    EXPECT_TRUE(WriteCardFile("A:\\run", "first"));
    Run(std::string("sleep 0.02; ") + test.command);
    if (test.isCardAsked) VolumeManager().Volume(0)->GetInfo();
    EXPECT_FALSE(WriteCardFile("A:\\run", Noise(20'000, 1)));
    Check();
    EXPECT_TRUE(WriteCardFile("A:\\run", Noise(20'000, 1)));
    Run("fsck.fat -n %I; mtype -i %I ::track | cmp - %D/track");
  }
}

TEST_F(Card, AnImageGrowsToHoldWhatIsWrittenToItsCard) {
  MakeImage(9'000'000 / 32768 * 32768 - 1000);  // its card ends with a whole cylinder
  const auto before = std::filesystem::file_size(image);
  Check();
  ASSERT_EQ(VolumeManager().Volume(0)->GetInfo().totalBytes, int64_t(before) + 1000);
  // A volume up to the card's end, as a PC would make it on a real card.
  Run("cd %D; mkfs.fat -a -s 1 -C whole " + std::to_string((before + 1000) / 1024) + "; head -c " +
      std::to_string(before) + " whole > %I");
  Check();
  const std::string content = Noise(size_t(FatFreeSpace(0)), 1);
  EXPECT_TRUE(Content(MakeFile("full", content)) == content);
  EXPECT_GT(std::filesystem::file_size(image), before);

  MakeImage(1'000'000'000);
  Check();
  ASSERT_EQ(VolumeManager().FormatVolume(0, "odd"), tVolumeResult::Done);
  uint32_t partition[2];  // its first sector and its length
  host::tFile(image, host::tFile::tAccess::Read).ReadAt(454, partition, sizeof partition);
  EXPECT_GE(std::filesystem::file_size(image), (partition[0] + partition[1]) * 512);
  Run("mdir -i %I@@16384 ::");
}

TEST_F(Card, AWriteProtectedCardSaysSoAndIsReadOn) {
  InsertCard();
  Run("seq 3000 > %D/map; mcopy -i %I %D/map ::; chmod a-w %I; chmod a+rx $(dirname %I)");
  tOrdinaryUser user;
  Check();
  const int32_t map = IdOf("Map");
  tFileReader reader;
  ASSERT_TRUE(reader.Open(map));
  for (const tVolumeResult result :
       {tFileWriter().Create(0, {.name = "new"}), VolumeManager().RenameFile(map, "new"),
        VolumeManager().DeleteFile(map), VolumeManager().SetVolumeLabel(0, "new"),
        VolumeManager().FormatVolume(0, "new"), VolumeManager().FormatBlockStore(0, "new")})
    EXPECT_EQ(result, tVolumeResult::ReadOnly);
  EXPECT_FALSE(WriteCardFile("A:\\new", "x") || WriteCardFile("A:\\map", "x") ||
               FatMkdir("A:\\new") || FatUnlink("A:\\map") || FatRename("A:\\map", "A:\\new") ||
               FatSetAttributes("A:\\map", kFatHidden));
  EXPECT_EQ(FatGetErrno(), kFatAccessRefused);
  Check();
  EXPECT_EQ(IdOf("Map"), map);
  EXPECT_EQ(Read(reader, 4), "1\n2\n");
}

TEST_F(Card, FilesHaveNamesInAnyAlphabet) {
  InsertCard();
  Run("cd %D; echo house > ДОМ.gpx; echo ice > ЛЕД.gpx; echo sea > θάλασσα.gpx;"
      "mcopy -i %I ДОМ.gpx ЛЕД.gpx θάλασσα.gpx ::");
  Check();
  EXPECT_THAT(Names(0), ElementsAre("Thalassa.gpx", "Дом.gpx", "Лед.gpx"));
  EXPECT_EQ(Content(IdOf("Дом.gpx")), "house\n");
  EXPECT_EQ(Content(IdOf("Thalassa.gpx")), "sea\n");
  EXPECT_EQ(ReadCardFile("A:\\Θάλασσα.GPX"), "sea\n");
  // Capitals and small letters are alike.
  EXPECT_EQ(tFileWriter().Create(0, {.name = "дом.gpx"}), tVolumeResult::NameTaken);
  EXPECT_EQ(VolumeManager().DeleteFile(IdOf("Лед.gpx")), tVolumeResult::Done);
  EXPECT_EQ(VolumeManager().RenameFile(IdOf("Дом.gpx"), "Příliš.gpx"), tVolumeResult::Done);
  MakeFile("Карта", "map");
  EXPECT_EQ(Run("mdir -b -i %I :: | sort"), "::/Příliš.gpx\n::/θάλασσα.gpx\n::/Карта\n");
}

TEST_F(Card, AFileCanBeReplacedOnceItsReadersHaveClosed) {
  InsertCard();
  Check();
  const int32_t id = MakeFile("data.usr", "old");
  tFileReader reader;
  ASSERT_TRUE(reader.Open(id));
  EXPECT_EQ(Read(reader, 3), "old");
  EXPECT_FALSE(FatUnlink("A:\\data.usr"));
  reader.Close();
  EXPECT_TRUE(WriteCardFile("A:\\next", "new") && FatUnlink("A:\\data.usr") &&
              FatRename("A:\\next", "A:\\data.usr"));
  VolumeManager().RefreshFile("A:\\data.usr");
  EXPECT_EQ(Content(id), "new");
}

TEST_F(Card, UnformattedCardsCanBeFormatted) {
  InsertCard("");
  Check();
  tVolume& card = *VolumeManager().Volume(0);
  EXPECT_TRUE(card.IsPresent() && !card.IsMounted());
  EXPECT_EQ(VolumeManager().FormatVolume(0, "no/label"), tVolumeResult::IllegalName);
  EXPECT_EQ(VolumeManager().FormatVolume(0, "My Charts 1"), tVolumeResult::Done);
  EXPECT_EQ(card.GetLabel(), "My Charts 1");
  EXPECT_EQ(VolumeManager().SetVolumeLabel(0, "trip"), tVolumeResult::Done);
  MakeFile("a.txt", "a");
  EXPECT_EQ(VolumeManager().FormatVolume(0, "x"), tVolumeResult::Done);
  EXPECT_THAT(Names(0), IsEmpty());
  MakeFile("Chart.nv2", "paid for");
  VolumeManager().RefreshCardVolumes();
  EXPECT_EQ(VolumeManager().FormatVolume(0, "x"), tVolumeResult::HasCharts);
  EXPECT_EQ(VolumeManager().FormatVolume(1, "x"), tVolumeResult::NoVolume);

  InsertCard("", 3000);
  Check();
  EXPECT_EQ(VolumeManager().FormatVolume(0, "large"), tVolumeResult::Done);
}

TEST_F(Card, StreamsWriteAndReadFilesOfAnySize) {
  InsertCard("-F 16 -s 64", 160);  // clusters of 32 KiB
  Check();
  for (const int size : {0, 1, 8191, 8192, 8195, 16384, 70'000}) {
    const std::string name = std::to_string(size) + ".dat";
    const std::string content = Noise(size_t(size), uint32_t(size));
    const int32_t id = MakeFile(name.c_str(), content);
    EXPECT_TRUE(Content(id) == content) << size;

    tFileWriter more;
    ASSERT_TRUE(more.OpenExisting(id));
    EXPECT_FALSE(tFileWriter().OpenExisting(id));  // one at a time
    more.WriteInt32(0x04030201);
    EXPECT_TRUE(more.Close());
    EXPECT_TRUE(Content(id) == content + "\1\2\3\4") << size;
    EXPECT_TRUE(Content(id, false) == content + "\1\2\3\4") << size;
  }
}

TEST_F(Card, ReadersJumpAndFindZerosBehindTheEnd) {
  InsertCard();
  Check();
  std::string numbers;
  for (uint32_t i = 0; i < 3000; i++) numbers.append(reinterpret_cast<char*>(&i), 4);
  const int32_t id = MakeFile("numbers", 'x' + numbers);  // none lies on a bound of four
  tRefArray<uint8_t> bytes(int(numbers.size() + 1));
  std::copy_n(('x' + numbers).data(), bytes.Size(), bytes.Get());
  for (const char* source : {"cached", "plain", "open", "memory"}) {
    tFileReader reader;
    if (source[0] == 'o')
      reader.OpenFatHandle(FatOpen("A:\\numbers", kFatRead));
    else if (source[0] == 'm')
      reader.OpenMemory(bytes, bytes.Size());
    else
      ASSERT_TRUE(reader.Open(id, source[0] == 'c'));
    EXPECT_EQ(reader.Size(), 12'001) << source;
    for (const int at : {0, 1, 127, 128, 2047, 2999, 5}) {
      reader.Seek(1 + 4 * at);
      int value = -1;
      reader.ReadInt32(value);
      EXPECT_EQ(value, at) << source;
      EXPECT_EQ(reader.Position(), 5 + 4 * at) << source;
    }
    reader.Seek(11'999);
    int end = 0, behind = 1;
    reader.ReadInt32(end).ReadInt32(behind);
    EXPECT_EQ(end, 0) << source;  // the upper half of 2999
    EXPECT_EQ(behind, 0) << source;
    reader.Seek(1);
    reader.ReadInt32(behind);
    EXPECT_EQ(behind, 0) << source;
    EXPECT_FALSE(reader.IsClosed()) << source;
  }
  tFileReader missing;
  missing.OpenFatHandle(FatOpen("A:\\nothing", kFatRead));
  EXPECT_TRUE(missing.IsClosed());
}

TEST_F(Card, AFullCardGivesAClearResult) {
  InsertCard("-F 12", 1);
  Check();
  tFileWriter writer;
  ASSERT_EQ(writer.Create(0, {.name = "log"}), tVolumeResult::Done);
  const std::string block = Noise(50'000, 1);
  int blocks = 0;
  while (Write(writer, block)) ASSERT_LT(blocks++, 30);
  EXPECT_FALSE(writer.Close());
  EXPECT_TRUE(writer.HasFailed());
  const std::string kept = Content(writer.FileId());
  EXPECT_GT(kept.size(), size_t(blocks) * block.size() - tVolume::kBlockSize);
  EXPECT_EQ(kept.substr(50'000, 50'000), block);
  EXPECT_TRUE(VolumeManager().UnmountAll());
  Run("fsck.fat -n %I");
}

TEST_F(Card, ALongFileFillsTheCardToItsLastBlock) {
  InsertCard("-F 12", 2);
  Check();
  const int64_t room = VolumeManager().Volume(0)->GetInfo().freeBytes;
  const std::string bytes = Noise(3'000'000, 1);
  tFileWriter writer;
  ASSERT_EQ(writer.Create(0, {.name = "log"}), tVolumeResult::Done);
  EXPECT_TRUE(Write(writer, bytes.substr(0, 1'500'001)) && writer.Reopen());
  EXPECT_FALSE(Write(writer, bytes.substr(1'500'001)));
  const auto fitting = size_t(room - room % tVolume::kBlockSize);
  EXPECT_TRUE(Content(writer.FileId()) == bytes.substr(0, fitting));
  EXPECT_TRUE(VolumeManager().UnmountAll());
  Run("fsck.fat -n %I");
}

TEST_F(Card, APulledCardGivesAClearResult) {
  InsertCard();
  Check();
  tFileWriter writer;
  ASSERT_EQ(writer.Create(0, {.name = "log"}), tVolumeResult::Done);
  EXPECT_TRUE(Write(writer, "a few bytes"));
  PullCard();
  EXPECT_FALSE(writer.Close());
}

TEST_F(Card, FilesInUseOutliveARefresh) {
  InsertCard();
  Check();
  const int32_t map = MakeFile("map.at5", "islands");
  const int32_t other = MakeFile("other", "x");
  tFileWriter log;
  ASSERT_EQ(log.Create(0, {.name = "log.slg"}), tVolumeResult::Done);
  EXPECT_TRUE(Write(log, std::string(10'000, 'a')));
  tFileReader reader, logReader;
  ASSERT_TRUE(reader.Open(map) && logReader.Open(log.FileId()));
  EXPECT_EQ(Read(reader, 3), "isl");

  VolumeManager().RefreshCardVolumes();
  EXPECT_EQ(IdOf("Map.at5"), map);
  EXPECT_EQ(IdOf("Other"), other);
  EXPECT_EQ(Names(0).size(), 3u);
  EXPECT_EQ(Read(reader, 4), "ands");
  EXPECT_TRUE(Write(log, "b") && log.Close());
  EXPECT_EQ(Read(logReader, 3), "aaa");  // still open: the log is whole on the card all the same
  EXPECT_EQ(ReadCardFile("A:\\log.slg"), std::string(10'000, 'a') + "b");
}

TEST_F(Card, FilesThatOthersWroteAreSeenAsTheyAre) {
  InsertCard();
  Check();
  const int32_t id = MakeFile("data.usr", "old and long");
  EXPECT_EQ(Content(id), "old and long");
  EXPECT_TRUE(WriteCardFile("A:\\data.usr", "new") && WriteCardFile("A:\\more.usr", "x"));
  VolumeManager().RefreshFile("a:\\DATA.usr");
  EXPECT_EQ(Drive(0).Files().at(id).size, 3);
  EXPECT_EQ(Content(id), "new");
  VolumeManager().RefreshFile("A:\\more.usr");
  EXPECT_THAT(Names(0), ElementsAre("Data.usr", "More.usr"));
  EXPECT_EQ(IdOf("Data.usr"), id);
  EXPECT_TRUE(BlockCache().Find(id, 0));
  EXPECT_TRUE(FatUnlink("A:\\more.usr"));
  VolumeManager().RefreshFile("A:\\more.usr");
  EXPECT_THAT(Names(0), ElementsAre("Data.usr"));

  VolumeManager().RefreshCardVolumes();
  EXPECT_EQ(VolumeManager().DeleteFile(IdOf("Data.usr")), tVolumeResult::Done) << "it was read";
}

TEST_F(Card, WhatWasReadInOneGoComesRightFromTheCacheAndGoesWithAChange) {
  InsertCard();
  Check();
  std::string bytes;
  for (int i = 0; bytes.size() < 70'000; i++) bytes += std::to_string(i);
  const int32_t id = MakeFile("map.at5", bytes);
  EXPECT_EQ(Content(id), bytes);
  tFileReader reader;
  ASSERT_TRUE(reader.Open(id, true));
  for (const int at : {40'000, 32'765, 69'990, 65'530, 100}) {
    reader.Seek(at);
    EXPECT_EQ(Read(reader, 10), bytes.substr(size_t(at), 10));
  }
  reader.Close();
  std::ranges::reverse(bytes);
  EXPECT_TRUE(WriteCardFile("A:\\map.at5", bytes));
  VolumeManager().RefreshFile("A:\\map.at5");
  EXPECT_EQ(Content(id), bytes);
}

TEST_F(Card, ThePowerOffSavesWhatIsStillOpen) {
  InsertCard();
  Check();
  tFileReader map;
  ASSERT_TRUE(map.Open(MakeFile("map.at5", "islands")));
  tFileWriter log;
  ASSERT_EQ(log.Create(0, {.name = "log.slg"}), tVolumeResult::Done);
  EXPECT_TRUE(Write(log, "depths"));
  EXPECT_TRUE(VolumeManager().UnmountAll());
  EXPECT_FALSE(Write(log, "more"));
  EXPECT_EQ(Run("fsck.fat -n %I >/dev/null; mtype -i %I ::log.slg"), "depths");
  EXPECT_EQ(Read(map, 4), std::string(4, '\0'));  // pages go on drawing for a moment
}

TEST_F(Card, NamesAndRightsAreChecked) {
  InsertCard();
  Check();
  const int32_t file = MakeFile("a.txt", "a");
  MakeFile("B.txt", "b");
  struct {
    const char* name;
    tVolumeResult result;
  } const renamings[] = {{"a:txt", tVolumeResult::IllegalName},
                         {"b.TXT", tVolumeResult::NameTaken},
                         {"A.txt", tVolumeResult::Done},
                         {"track one.txt", tVolumeResult::Done}};
  for (const auto& r : renamings)
    EXPECT_EQ(VolumeManager().RenameFile(file, r.name), r.result) << r.name;
  EXPECT_THAT(Names(0), ElementsAre("B.txt", "Track One.txt"));
  tFileWriter writer;
  EXPECT_EQ(writer.Create(0, {.name = "b.txt"}), tVolumeResult::NameTaken);
  EXPECT_EQ(writer.Create(0, {.name = "No Folder\\b"}), tVolumeResult::Failed);
  EXPECT_EQ(writer.Create(0, {.name = "north.nv2", .fileType = kChartFile}), tVolumeResult::Done);
  EXPECT_TRUE(writer.Close());
  EXPECT_EQ(ReadCardFile("A:\\Thalasso\\Charts\\north.nv2"), "");
  EXPECT_EQ(VolumeManager().DeleteFile(writer.FileId()), tVolumeResult::ReadOnly);

  tFileReader reader;
  ASSERT_TRUE(reader.Open(file));
  EXPECT_EQ(VolumeManager().DeleteFile(file), tVolumeResult::Busy);
  EXPECT_EQ(VolumeManager().RenameFile(file, "read.txt"), tVolumeResult::Done);
  const int log = FatOpen("A:\\read.txt", kFatWrite | kFatAppend);
  EXPECT_EQ(VolumeManager().RenameFile(file, "c.txt"), tVolumeResult::Busy);
  FatClose(log);
  reader.Close();
  EXPECT_EQ(VolumeManager().DeleteFile(file), tVolumeResult::Done);
  EXPECT_EQ(VolumeManager().DeleteFile(file), tVolumeResult::NoFile);
  EXPECT_TRUE(writer.Open(0, {.name = "b.txt"}, true) && Write(writer, "c") && writer.Close());
  EXPECT_EQ(Content(writer.FileId()), "bc");
  EXPECT_TRUE(writer.Open(0, {.name = "b.txt"}, false) && Write(writer, "d") && writer.Close());
  EXPECT_EQ(Content(writer.FileId()), "d");
}

TEST_F(Card, FilesInFoldersAreReplacedAndContinued) {
  InsertCard();
  Check();
  ASSERT_TRUE(FatMkdir("A:\\Sonar"));
  tFileWriter writer;
  const tNewFile day{.name = "sonar\\day 1.slg"};
  EXPECT_TRUE(writer.Open(0, day, true) && Write(writer, "one"));
  VolumeManager().RefreshCardVolumes();
  EXPECT_THAT(Names(0), ElementsAre("Day 1.slg"));
  EXPECT_TRUE(writer.Close());
  EXPECT_TRUE(WriteCardFile("A:\\Sonar\\day 1.slg", "longer by others"));
  EXPECT_TRUE(writer.Open(0, day, true) && Write(writer, ", two") && writer.Close());
  EXPECT_EQ(ReadCardFile("A:\\Sonar\\day 1.slg"), "longer by others, two");
  EXPECT_TRUE(writer.Open(0, day, false) && Write(writer, "new") && writer.Close());
  EXPECT_EQ(Content(writer.FileId()), "new");
}

TEST_F(Card, MoreFilesAreReadThanCanBeOpen) {
  InsertCard();
  Check();
  std::vector<std::unique_ptr<tFileReader>> readers;
  for (int i = 0; i < 40; i++) {
    const int32_t id = MakeFile(("f" + std::to_string(i)).c_str(), Noise(1500, uint32_t(i)));
    ASSERT_TRUE(readers.emplace_back(std::make_unique<tFileReader>())->Open(id));
  }
  for (int part = 0; part < 3; part++) {
    for (uint32_t i = 0; i < readers.size(); i++)
      ASSERT_TRUE(Read(*readers[i], 500) == Noise(1500, i).substr(size_t(part) * 500, 500)) << i;
  }
}

TEST_F(Card, FoldersWithinThemselvesEnd) {
  InsertCard("-F 12", 1);
  Run("mmd -i %I ::a ::a/b ::a/c");
  // Both folders in "a" become "a" itself.
  Run("python3 - %I <<'EOF'\n"
      "import sys; f = open(sys.argv[1], 'r+b'); image = f.read()\n"
      "cluster = image[image.index(b'A          \\x10') + 26:][:2]\n"
      "for name in b'B', b'C':\n"
      "  f.seek(image.index(name + b'          \\x10') + 26); f.write(cluster)\n"
      "EOF");
  Check();
  EXPECT_TRUE(Drive(0).IsMounted());
}

TEST(BlockCache, GivesTheHeapItsMemoryBack) {
  tCache& cache = BlockCache();
  tRefArray<uint8_t> block(tCache::kBlockSize);
  const int32_t before = DeviceHeapBytesInUse();
  for (int i = 0; i < 40'000; i++) cache.Add(1, i, tRefArray<uint8_t>(tCache::kBlockSize));
  EXPECT_TRUE(cache.Find(1, 39'999));
  tRefArray<uint8_t> large(kDeviceHeapSize - before - (1 << 20));
  EXPECT_TRUE(large);
  EXPECT_TRUE(cache.Find(1, 39'999));
  EXPECT_FALSE(cache.Find(1, 0));
  cache.Clear();
}

}  // namespace
