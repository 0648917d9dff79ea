// Cards go back and forth between the instrument and a PC.

#include "fat_card.h"
#include "host/folder.h"

namespace fs = std::filesystem;

namespace {

std::string ReadPcFile(const fs::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

void WritePcFile(const fs::path& path, const std::string& content) {
  fs::create_directories(path.parent_path());
  std::ofstream(path, std::ios::binary) << content;
}

/** The PC's path of what a card calls `name`, perhaps in capitals alone. */
fs::path PcPath(const fs::path& folder, const std::string& name) {
  return host::HostPath((folder / name).string());
}

/** Compares a folder of the card with one of the PC, and all below; the number of files seen. */
int CompareFolders(const std::string& card, const fs::path& pc) {
  int files = 0;
  std::ptrdiff_t entries = 0;
  tFindData found;
  for (bool more = FatFindFirst(found, card + "*.*"); more; more = FatFindNext(found)) {
    const std::string name = FoundName(found);
    if (name == "." || name == ".." || found.attributes & kFatLabel) continue;
    entries++;
    if (found.attributes & kFatFolder) {
      files += CompareFolders(card + name + "\\", PcPath(pc, name));
    } else {
      files++;
      EXPECT_TRUE(ReadCardFile(card + name) == ReadPcFile(PcPath(pc, name))) << card + name;
    }
  }
  FatFindClose(found);
  EXPECT_EQ(entries, std::distance(fs::directory_iterator(pc), {})) << card;
  return files;
}

void FillPcFolder(const fs::path& root) {
  WritePcFile(root / "README.TXT", "short and plain");
  WritePcFile(root / "empty.dat", "");
  WritePcFile(root / "A quite long name with blanks, and a comma.tracks", Noise(70001, 1));
  WritePcFile(root / ("Thirteen.char" + std::string(200, 'x') + ".end"), Noise(512, 2));
  WritePcFile(root / "Café" / "Гавань" / "deep" / "deeper" / "the deepest folder" / "x.bin",
              Noise(4096, 3));
  for (int i = 0; i < 150; i++)
    WritePcFile(root / "Many" / ("Waypoint list " + std::to_string(i) + ".txt"),
                Noise(size_t(i) * 37, uint32_t(i)));
}

}  // namespace

class FatExchange : public tFatCard {};

TEST_F(FatExchange, ReadsCardsThatOtherSystemsMadeAndFilled) {
  const struct {
    int megabytes;
    const char* format;
  } cards[] = {
      {2, "mkfs.fat -F 12 %I"},
      {16, "mkfs.fat -F 16 %I"},
      {64, "mkfs.fat -F 32 %I"},
      {300, "mkfs.fat -F 32 -f 1 -R 64 %I"},
      {2000, "mkfs.fat -F 16 -s 64 %I"},
      {16, "mformat -i %I -h 16 -s 32 -t 64 -v BOAT ::"},
      {40, "mformat -i %I -F -h 16 -s 63 -t 80 ::"},
  };
  FillPcFolder(folder + "/pc");
  for (const auto& card : cards) {
    SCOPED_TRACE(card.format);
    MakeImage(card.megabytes * 1'000'000LL / 512 * 512);
    Run(card.format);
    // Two files that grow by turns, with a third one taken away, leave long chains in pieces.
    Run("head -c 300000 /dev/zero > %D/hole; mcopy -i %I %D/hole ::hole1; mcopy -i %I %D/pc/Many "
        "::");
    Run("mdel -i %I ::hole1; mcopy -D o -s -i %I %D/pc/* ::");
    Insert();
    EXPECT_EQ(CompareFolders("A:\\", folder + "/pc"), 155);
  }
}

TEST_F(FatExchange, PcsFindNothingWrongWithCardsOfTheInstrument) {
  const struct {
    int64_t megabytes;
    bool partitioned;
  } cards[] = {{2, false}, {16, true}, {17, false}, {1100, true}, {2200, false}};
  for (const auto& card : cards) {
    SCOPED_TRACE(card.megabytes);
    MakeImage(card.megabytes << 20);
    Insert();
    ASSERT_TRUE(card.partitioned ? FatReformat(0) : FatFormatDrive(0, 0));
    FatSetDateTime(tDateTime(201616210));
    ASSERT_TRUE(FatSetLabel(0, "SEA TRIAL"));
    ASSERT_TRUE(FatMkdir("A:\\Tracks"));
    ASSERT_TRUE(FatMkdir("A:\\Tracks\\Summer cruise 2006"));
    for (int i = 0; i < 120; i++) {
      const std::string name = "Day " + std::to_string(i) + " of the cruise.trk";
      const std::string content = Noise(size_t(i) * 97, uint32_t(i));
      ASSERT_TRUE(WriteCardFile("A:\\Tracks\\Summer cruise 2006\\" + name, content));
      if (i % 3 == 0)
        ASSERT_TRUE(FatUnlink("A:\\Tracks\\Summer cruise 2006\\" + name));
      else
        WritePcFile(folder + "/pc/Tracks/Summer cruise 2006/" + name, content);
    }
    ASSERT_TRUE(WriteCardFile("A:\\Settings.dat", Noise(300'000, 7)));
    WritePcFile(folder + "/pc/CHART.DAT", Noise(300'000, 7));
    ASSERT_TRUE(FatRename("A:\\Settings.dat", "A:\\CHART.DAT"));
    ASSERT_TRUE(FatMkdir("A:\\Moved"));
    ASSERT_TRUE(FatRename("A:\\Moved", "A:\\Tracks\\MOVED"));
    fs::create_directories(folder + "/pc/Tracks/MOVED");
    ASSERT_TRUE(FatRelease(0));

    if (card.partitioned)
      Run("dd if=%I of=%D/volume bs=1M iflag=skip_bytes skip=16384 conv=sparse status=none");
    else
      Run("mv %I %D/volume");
    const std::string verdict = Run("fsck.fat -n %D/volume");
    EXPECT_EQ(std::count(verdict.begin(), verdict.end(), '\n'), 2) << verdict;
    Run("mkdir %D/back; mcopy -s -n -i %D/volume :: %D/back; diff -r %D/pc %D/back; rm -r %D/back "
        "%D/pc");
  }
}
