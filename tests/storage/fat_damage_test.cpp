// Cards of other systems and damaged ones: an error, never a hang or a wrong file.

#include "fat_card.h"

class FatDamage : public tFatCard {
 protected:
  FatDamage() {
    InsertNew(4 << 20);
    EXPECT_TRUE(FatMkdir("A:\\Folder"));
    EXPECT_TRUE(WriteCardFile("A:\\Folder\\Long named file.txt", Noise(40'000, 1)));
    EXPECT_TRUE(FatRelease(0));
  }

  void Poke(int64_t offset, const std::string& bytes) {
    host::tFile(image, host::tFile::tAccess::Write).WriteAt(offset, bytes.data(), bytes.size());
  }
};

constexpr int64_t kFat = 512;             // the first copy
constexpr int64_t kRoot = 512 * (1 + 6);  // behind both copies of 3 sectors

TEST_F(FatDamage, OnlySoundVolumesAreMounted) {
  const struct {
    const char* what;
    int64_t offset;
    std::string bytes;
  } cases[] = {
      {"no signature", 510, std::string(2, '\0')},
      {"exFAT", 0,
       "\xEBv\x90"
       "EXFAT   " +
           std::string(53, '\0')},
      {"Linux", 0, std::string(510, '\0')},
      {"1024-byte sectors", 11, std::string("\0\4", 2)},
      {"no sectors per cluster", 13, std::string(1, '\0')},
      {"3 sectors per cluster", 13, "\3"},
      {"nothing reserved", 14, std::string(2, '\0')},
      {"no FAT", 16, std::string(1, '\0')},
      {"larger than the card", 19, "\xFF\xFF"},
      {"FATs longer than the card", 22, "\xFF\xFF"},
  };
  for (const auto& test : cases) {
    const std::string sound = Run("cp %I %D/sound; echo");
    Poke(test.offset, test.bytes);
    Insert();
    EXPECT_FALSE(FatMount(0)) << test.what;
    EXPECT_EQ(FatGetErrno(), kFatInvalidDrive);
    Run("mv %D/sound %I");
  }
  Insert(VolumeTypeMapDirectory);
  EXPECT_FALSE(FatMount(0));
  Insert();
  EXPECT_TRUE(FatMount(0));
}

TEST_F(FatDamage, BootMessagesAreNoPartitionTable) {
  const struct {
    const char* what;
    std::string entry;  // from its type on
  } cases[] = {
      {"the usual text", std::string("\r\n\0\0\0\0\0\xAC\xCB\xD8\0\0", 12)},
      {"no length", std::string("\6\0\0\0\0\0\0\0\0\0\0\0", 12)},
      {"no boot sector there", std::string("\6\0\0\0\0\1\0\0\0\1\0\0", 12)},
  };
  for (const auto& test : cases) {
    Poke(498, test.entry);
    Insert();
    EXPECT_TRUE(FatIsDirectory("A:\\Folder")) << test.what;
  }
}

TEST_F(FatDamage, AChainInACircleIsAnError) {
  // The file has clusters 3 to 12; cluster 7 leads back to 4.
  Poke(kFat + 7 + 3, std::string("\x40\x00", 2));
  Insert();
  EXPECT_TRUE(ReadCardFile("A:\\Folder\\Long named file.txt").starts_with("cannot read"));
  const int file = FatOpen("A:\\Folder\\Long named file.txt", kFatWrite | kFatAppend);
  FatWrite(file, "more", 4);
  FatClose(file);
  FatUnlink("A:\\Folder\\Long named file.txt");
  EXPECT_EQ(ListCard("A:\\Folder\\*.*").size(), 2u);
}

TEST_F(FatDamage, AFolderWithinItselfEndsWithTheLongestPath) {
  // The file's record becomes a folder that begins where its own folder does.
  const int64_t data = kRoot + 512 * 32;
  Poke(data + 4 * 32 + 11, std::string("\x10", 1));
  Poke(data + 4 * 32 + 26, std::string("\2\0\0\0\0\0", 6));
  Insert();
  std::string path = "A:\\Folder";
  while (FatIsDirectory(path)) path += "\\Long named file.txt";
  EXPECT_GT(path.size(), 255u);
}

TEST_F(FatDamage, ALeftOverLongNameGoesToNobody) {
  // Old systems delete the short record alone and give its place to another file.
  const int64_t data = kRoot + 512 * 32;
  Poke(data + 4 * 32, "OTHER   TXT");
  Insert();
  EXPECT_EQ(ListCard("A:\\Folder\\*.TXT"), std::vector<std::string>{"OTHER.TXT"});
  EXPECT_FALSE(FatUnlink("A:\\Folder\\Long named file.txt"));
  EXPECT_TRUE(FatUnlink("A:\\Folder\\OTHER.TXT"));
}

TEST_F(FatDamage, SignsThatNoPathCanHoldDontLockAFile) {
  const int64_t data = kRoot + 512 * 32;
  Poke(data + 3 * 32 + 1, std::string("/\0\n\0", 4));
  Insert();
  const auto names = ListCard("A:\\Folder\\*.txt");
  ASSERT_EQ(names, std::vector<std::string>{"__ng named file.txt"});
  EXPECT_TRUE(ReadCardFile("A:\\Folder\\" + names[0]) == Noise(40'000, 1));
}

TEST_F(FatDamage, AnUnreadableTableIsNoEmptyCard) {
  InsertNew(200 << 20);  // its table is longer than what mounting reads of it
  ASSERT_TRUE(FatCheckDrive(0));
  device->pulled = true;
  EXPECT_FALSE(WriteCardFile("A:\\new", "new"));
  EXPECT_EQ(FatFreeSpace(0), 0);
}

TEST_F(FatDamage, TheRootFolderOfFat32IsWhereTheCardSays) {
  MakeImage(64 << 20);
  Run("mkfs.fat -F 32 %I; mmd -i %I ::sub; echo hello > %D/x; mcopy -i %I %D/x ::sub");
  Poke(44, std::string("\3\0\0\0", 4));
  Insert();
  EXPECT_EQ(ReadCardFile("A:\\x"), "hello\n");
}
