// What files and folders on a card do, call by call.

#include "fat_card.h"

class FatFiles : public tFatCard {
 protected:
  FatFiles() { InsertNew(4 << 20); }

  /** What a PC says about the card; empty when it finds nothing wrong. */
  std::string Faults() {
    EXPECT_TRUE(FatRelease(0));
    const std::string verdict = Run("fsck.fat -n %I || echo This card is damaged.");
    return std::count(verdict.begin(), verdict.end(), '\n') == 2 ? "" : verdict;
  }
};

TEST_F(FatFiles, ShortNamesTellLongOnesApart) {
  const struct {
    const char* name;
    const char* shortName;
  } cases[] = {
      {"readme.txt", "README.TXT"},
      {"Read Me.txt", "README~1.TXT"},
      {"archive.tar.gz", "ARCHIV~1.GZ"},
      {"Long File Name 1.txt", "LONGFI~1.TXT"},
      {"Long File Name 2.txt", "LONGFI~2.TXT"},
      {"Longfish.txt", "LONGFISH.TXT"},
      {"Thirteen chars", "THIRTE~1"},
      {"a.html", "A~1.HTM"},
      {".Trashes", "~1.TRA"},
      {"åland.txt", "_LAND~1.TXT"},
      {"Дом.txt", "___~1.TXT"},
      {"лёд ⛵.txt", "____~1.TXT"},
      {"T[1].usr", "T_1_~1.USR"},
  };
  for (const auto& test : cases)
    ASSERT_TRUE(WriteCardFile("A:\\" + std::string(test.name), test.name)) << test.name;
  for (const auto& test : cases) {
    tFindData found;
    ASSERT_TRUE(FatFindFirst(found, "A:\\" + std::string(test.name))) << test.name;
    EXPECT_EQ(found.longName, test.name);
    found.longName.clear();
    EXPECT_EQ(FoundName(found), test.shortName);
    FatFindClose(found);
    EXPECT_EQ(ReadCardFile("a:/" + std::string(test.shortName)), test.name);
  }
  EXPECT_EQ(ListCard("A:\\*.*").size(), std::size(cases) + 1);  // and the label
  EXPECT_EQ(Faults(), "");
}

TEST_F(FatFiles, ManyAlikeNamesGetLongerTails) {
  for (int i = 1; i <= 12; i++)
    ASSERT_TRUE(WriteCardFile("A:\\Track of day " + std::to_string(i), ""));
  ASSERT_TRUE(WriteCardFile("A:\\TRACKO~1 or not", ""));
  EXPECT_EQ(ReadCardFile("A:\\TRACK~12"), "");
  EXPECT_EQ(Faults(), "");
}

TEST_F(FatFiles, OpeningFollowsItsFlags) {
  ASSERT_TRUE(WriteCardFile("A:\\old", "content"));
  ASSERT_TRUE(WriteCardFile("A:\\locked", "content"));
  ASSERT_TRUE(FatSetAttributes("A:\\locked", kFatReadOnly));
  ASSERT_TRUE(FatMkdir("A:\\folder"));
  const struct {
    const char* path;
    uint32_t flags;
    tFatError error;
  } cases[] = {
      {"A:\\old", kFatRead, kFatOk},
      {"A:\\old", kFatWrite | kFatCreate | kFatExclusive, kFatExists},
      {"A:\\locked", kFatRead, kFatOk},
      {"A:\\locked", kFatWrite, kFatAccessRefused},
      {"A:\\locked", kFatRead | kFatTruncate, kFatAccessRefused},
      {"A:\\folder", kFatRead, kFatAccessRefused},
      {"A:\\new", kFatRead, kFatNotFound},
      {"A:\\new", kFatRead | kFatCreate, kFatAccessRefused},
      {"A:\\new", kFatWrite | kFatCreate, kFatOk},
      {"A:\\what?", kFatWrite | kFatCreate, kFatNotFound},
      {"A:\\.", kFatRead, kFatNotFound},
      {"A:\\nowhere\\new", kFatWrite | kFatCreate, kFatNotFound},
      {"A:\\old\\new", kFatWrite | kFatCreate, kFatNotFound},
      {"B:\\old", kFatRead, kFatInvalidDrive},
      {"Z:\\old", kFatRead, kFatInvalidDrive},
  };
  for (const auto& test : cases) {
    const int file = FatOpen(test.path, test.flags);
    EXPECT_EQ(FatGetErrno(), test.error) << test.path << " " << test.flags;
    EXPECT_EQ(file >= 0, test.error == kFatOk);
    if (file >= 0) FatClose(file);
  }

  for (int i = 0; i < 20; i++) EXPECT_EQ(FatOpen("A:\\old", kFatRead), i);
  EXPECT_EQ(FatOpen("A:\\old", kFatRead), -1);
  EXPECT_EQ(FatGetErrno(), kFatTooManyOpenFiles);
  for (int i = 0; i < 20; i++) FatClose(i);
}

TEST_F(FatFiles, ReadingSeekingAndAppending) {
  const std::string content = Noise(20'000, 1);
  ASSERT_TRUE(WriteCardFile("A:\\log", content));
  const int file = FatOpen("A:\\log", kFatReadWrite | kFatAppend);
  char part[1000];
  EXPECT_EQ(FatLseek(file, 4000, tFatSeek::Start), 4000);
  EXPECT_EQ(FatRead(file, part, 1000), 1000);
  EXPECT_EQ(std::string(part, 1000), content.substr(4000, 1000));
  EXPECT_EQ(FatLseek(file, -500, tFatSeek::End), 19'500);
  EXPECT_EQ(FatRead(file, part, 1000), 500);
  EXPECT_EQ(FatRead(file, part, 1000), 0);
  EXPECT_EQ(FatLseek(file, 1'000'000, tFatSeek::Start), 20'000);  // files don't grow by seeking
  EXPECT_EQ(FatLseek(file, -1, tFatSeek::Start), -1);
  EXPECT_EQ(FatGetErrno(), kFatInvalidArgument);
  FatLseek(file, 0, tFatSeek::Start);
  EXPECT_EQ(FatWrite(file, "end", 3), 3);
  EXPECT_FALSE(FatChsize(file, 20'003));
  EXPECT_EQ(FatClose(file), 0);
  EXPECT_TRUE(ReadCardFile("A:\\log") == content + "end");
}

TEST_F(FatFiles, ShrinkingAndPreallocating) {
  ASSERT_TRUE(WriteCardFile("A:\\log", Noise(50'000, 1)));
  const int64_t free = FatFreeSpace(0);
  const int file = FatOpen("A:\\log", kFatReadWrite);
  EXPECT_TRUE(FatChsize(file, 4097));
  EXPECT_EQ(FatFreeSpace(0) - free, (13 - 2) * 4096);
  EXPECT_EQ(FatPreallocate(file, 5, 1), 5);
  EXPECT_EQ(FatPreallocate(file, 5000, 1), 0);
  EXPECT_EQ(FatFreeSpace(0) - free, (13 - 7) * 4096);
  EXPECT_TRUE(FatChsize(file, 0));
  EXPECT_EQ(FatFreeSpace(0) - free, 13 * 4096);
  FatClose(file);
  EXPECT_EQ(Faults(), "");
}

TEST_F(FatFiles, AFullCardTakesNothingHalf) {
  const int file = FatOpen("A:\\log", kFatReadWrite | kFatCreate);
  const std::string part = Noise(70'000, 1);
  int32_t written = 0;
  while (FatWrite(file, part.data(), 70'000) == 70'000) written += 70'000;
  EXPECT_EQ(FatGetErrno(), kFatNoSpace);
  EXPECT_EQ(FatLseek(file, 0, tFatSeek::Current), written);
  EXPECT_EQ(FatClose(file), 0);
  EXPECT_FALSE(WriteCardFile("A:\\other", part));
  EXPECT_EQ(Faults(), "");
  EXPECT_EQ(ReadCardFile("A:\\log").size(), size_t(written));
}

TEST_F(FatFiles, EveryClusterOfACardCanBeUsed) {
  // The first card has just too many clusters for the FAT that its size suggests; on the second one
  // the numbers of the last clusters lie right below the marks.
  for (const int sectors : {8320, 32832}) {
    InsertNew(sectors * 512);
    const std::string content = Noise(size_t(FatFreeSpace(0)), 1);
    EXPECT_TRUE(WriteCardFile("A:\\x", content));
    EXPECT_EQ(FatFreeSpace(0), 0);
    Insert();
    EXPECT_TRUE(ReadCardFile("A:\\x") == content) << sectors;
    EXPECT_EQ(Faults(), "");
  }
}

TEST_F(FatFiles, TheLongestFat16IsReadToItsEnd) {
  MakeImage((1 + 2 * 256 + 32 + 65'524) * 512);
  Run("mkfs.fat -F 16 -s 1 -a %I; head -c $((65524 * 512)) /dev/zero > %D/x; mcopy -i %I %D/x ::");
  Insert();
  EXPECT_EQ(ReadCardFile("A:\\x").size(), 65'524u * 512);
}

TEST_F(FatFiles, CardsFromPcsMayHaveClustersOf64Kilobytes) {
  MakeImage(300 << 20);
  Run("mkfs.fat -F 16 -s 128 %I");
  Insert();
  const std::string content = Noise(200'000, 1);
  EXPECT_TRUE(WriteCardFile("A:\\x", content));
  EXPECT_TRUE(FatRelease(0));
  Insert();
  EXPECT_TRUE(ReadCardFile("A:\\x") == content);
  EXPECT_EQ(Faults(), "");
}

TEST_F(FatFiles, PcsSeeTheNameThatAFileWasRenamedTo) {
  for (const std::string name : {"Väst.usr", "Data.usr", "T[1].usr", "PLAIN.USR"})
    ASSERT_TRUE(WriteCardFile("A:\\new", name) && FatRename("A:\\new", "A:\\" + name));
  EXPECT_EQ(Faults(), "");
  EXPECT_EQ(Run("LC_ALL=C.UTF-8 mdir -b -i %I :: | LC_ALL=C sort"),
            "::/Data.usr\n::/PLAIN.USR\n::/T[1].usr\n::/Väst.usr\n");
}

TEST_F(FatFiles, AHandleOfAPulledCardNamesNoOtherFile) {
  const int old = FatOpen("A:\\log.txt", kFatWrite | kFatCreate);
  InsertNew(4 << 20);
  const int precious = FatOpen("A:\\Precious.usr", kFatWrite | kFatCreate);
  EXPECT_EQ(FatWrite(old, "LOGLINE", 7), -1);
  EXPECT_EQ(FatGetErrno(), kFatBadHandle);
  EXPECT_EQ(FatClose(old), -1);
  EXPECT_EQ(FatClose(precious), 0);
  EXPECT_EQ(FatOpen("A:\\Precious.usr", kFatRead), old) << "closing has freed the number";
  FatClose(old);
}

TEST_F(FatFiles, AFullRootFolderRefusesNewFilesAndLosesNone) {
  int files = 0;
  while (WriteCardFile("A:\\" + std::to_string(files), std::to_string(files))) files++;
  EXPECT_EQ(files, 255);  // a long and a short entry for each, and the label
  EXPECT_FALSE(FatRename("A:\\100", "A:\\hundred files and one"));
  EXPECT_EQ(FatGetErrno(), kFatNoSpace);
  EXPECT_EQ(ReadCardFile("A:\\100"), "100");
  EXPECT_TRUE(FatRename("A:\\100", "A:\\Hundred")) << "one entry is left, and will do";
  ASSERT_TRUE(FatUnlink("A:\\1"));
  ASSERT_TRUE(FatMkdir("A:\\f"));
  for (int i = 0; i < 300; i++) ASSERT_TRUE(WriteCardFile("A:\\f\\" + std::to_string(i), ""));
  EXPECT_EQ(Faults(), "");
}

TEST_F(FatFiles, RenamingMovesFilesAndFolders) {
  ASSERT_TRUE(FatMkdir("A:\\from") && FatMkdir("A:\\from\\inner") && FatMkdir("A:\\to"));
  ASSERT_TRUE(WriteCardFile("A:\\from\\inner\\x", "x"));
  EXPECT_FALSE(FatRename("A:\\from", "A:\\to"));
  EXPECT_EQ(FatGetErrno(), kFatExists);
  EXPECT_FALSE(FatRename("A:\\from", "A:\\from\\inner\\from"));  // it would hang on nothing
  EXPECT_TRUE(FatRename("A:\\from\\inner", "A:\\to\\moved"));
  EXPECT_EQ(ReadCardFile("A:\\to\\moved\\..\\moved\\x"), "x");

  const int file = FatOpen("A:\\to\\moved\\x", kFatWrite | kFatAppend);
  EXPECT_EQ(FatWrite(file, "yz", 2), 2);
  EXPECT_TRUE(FatRename("A:\\to\\moved\\x", "A:\\A new name.txt"));
  EXPECT_EQ(FatClose(file), 0);
  EXPECT_EQ(ReadCardFile("A:\\A new name.txt"), "xyz");
  EXPECT_EQ(Faults(), "");
}

TEST_F(FatFiles, FoldersGoOnlyWhenEmptyAndUnused) {
  ASSERT_TRUE(FatMkdir("A:\\f") && WriteCardFile("A:\\f\\x", "x"));
  EXPECT_FALSE(FatRmdir("A:\\f"));
  EXPECT_FALSE(FatUnlink("A:\\f"));
  const int file = FatOpen("A:\\f\\x", kFatRead);
  EXPECT_FALSE(FatUnlink("A:\\f\\x"));
  EXPECT_EQ(FatGetErrno(), kFatAccessRefused);
  FatClose(file);
  EXPECT_TRUE(FatUnlink("A:\\f\\x"));
  std::string current;
  EXPECT_TRUE(FatChdir("A:\\f") && FatGetCwd("A:", current));
  EXPECT_EQ(current, "\\F\\");
  EXPECT_TRUE(FatIsDirectory("A:") && FatIsDirectory("."));
  EXPECT_FALSE(FatRmdir("A:\\f"));
  EXPECT_TRUE(FatChdir("\\") && FatRmdir("A:\\f"));
  EXPECT_FALSE(FatIsDirectory("A:\\f"));
  EXPECT_EQ(Faults(), "");
}

TEST_F(FatFiles, SearchesMatchLongAndShortNames) {
  ASSERT_TRUE(FatMkdir("A:\\f"));
  for (const char* name : {"a.jpeg", "Big boat.jpeg", "b.jpg", "log", "LOG2.TXT"})
    ASSERT_TRUE(WriteCardFile("A:\\f\\" + std::string(name), ""));
  using tNames = std::vector<std::string>;
  const struct {
    const char* pattern;
    tNames names;
  } cases[] = {
      {"*.*", {".", "..", "a.jpeg", "Big boat.jpeg", "b.jpg", "log", "LOG2.TXT"}},
      {"*.jpeg", {"a.jpeg", "Big boat.jpeg"}},
      {"*.jpg", {"b.jpg"}},
      {"log*", {"log", "LOG2.TXT"}},
      {"B*.JP?", {"Big boat.jpeg", "b.jpg"}},
      {"big boat.*", {"Big boat.jpeg"}},
      {"nothing.*", {}},
  };
  for (const auto& test : cases)
    EXPECT_EQ(ListCard("A:\\f\\" + std::string(test.pattern)), test.names) << test.pattern;

  tFindData found;
  int deleted = 0;
  for (bool more = FatFindFirst(found, "A:\\f\\*.*"); more; more = FatFindNext(found))
    deleted += FatUnlink("A:\\f\\" + FoundName(found));
  FatFindClose(found);
  EXPECT_EQ(deleted, 5);
  EXPECT_TRUE(FatRmdir("A:\\f"));
}

TEST_F(FatFiles, CardsAreNamedAndUnnamed) {
  for (const std::string label : {"Sea trial", "", "#2"}) {
    ASSERT_TRUE(FatSetLabel(0, label));
    EXPECT_EQ(ListCard("A:\\*.*").size(), label.empty() ? 0u : 1u);
    EXPECT_EQ(Faults(), "") << label;
  }
  EXPECT_FALSE(FatSetLabel(0, "a/b"));
}

TEST_F(FatFiles, PowerOffKeepsWhatIsStillOpen) {
  const int file = FatOpen("A:\\track", kFatWrite | kFatCreate);
  ASSERT_EQ(FatWrite(file, "position", 8), 8);
  EXPECT_TRUE(FatRelease(0));
  EXPECT_EQ(FatClose(file), -1);  // the handle went with the drive
  EXPECT_EQ(ReadCardFile("A:\\track"), "position");
}

TEST_F(FatFiles, APulledCardFailsAndTheNextOneWorks) {
  ASSERT_TRUE(WriteCardFile("A:\\old", "old"));
  for (int writes = 0; writes < 12; writes++) {
    Insert().writesLeft = writes;
    EXPECT_FALSE(WriteCardFile("A:\\log", Noise(200'000, 1)) && FatMkdir("A:\\f") &&
                 FatRename("A:\\old", "A:\\new") && FatRelease(0))
        << writes;
    device->pulled = false;  // the same file answers again, but the card counts as gone
    EXPECT_NE(ReadCardFile("A:\\old"), "old");
    Insert();
    EXPECT_EQ(ReadCardFile("A:\\old"), "old");
  }
}

TEST_F(FatFiles, NoFileOfAPulledCardRunsIntoFreeClusters) {
  // What the log gets is told of far behind its beginning in the FAT.
  ASSERT_TRUE(WriteCardFile("A:\\log", "x") && WriteCardFile("A:\\between", Noise(3 << 20, 1)));
  ASSERT_TRUE(FatRelease(0));
  Run("cp %I %D/sound");
  for (int writes = 0; writes < 8; writes++) {
    Insert().writesLeft = writes;
    const int file = FatOpen("A:\\log", kFatWrite | kFatAppend);
    FatWrite(file, Noise(9000, 2).data(), 9000);
    EXPECT_EQ(FatClose(file), -1);
    EXPECT_EQ(Run("fsck.fat -n %I || true").find("free cluster"), std::string::npos) << writes;
    Run("cp %D/sound %I");
  }
}
