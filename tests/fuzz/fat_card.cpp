// links: storage
#include "fuzz/fuzz.h"
#include "fuzz/memory_card.h"
#include "storage/fat/fat_files.h"

namespace {

/** Reads, grows and deletes what a folder holds, and goes down into those within it. */
void Visit(const std::string& folder, int& budget) {
  tFindData found;
  for (bool more = FatFindFirst(found, folder + "*.*"); more && budget-- > 0;
       more = FatFindNext(found)) {
    const std::string path = folder + found.longName;
    if (found.longName.empty()) continue;
    if (found.attributes & kFatFolder) Visit(path + "\\", budget);
    char part[3000];
    const int file = FatOpen(path, kFatReadWrite);
    for (int i = 0; i < 20 && FatRead(file, part, sizeof part) > 0; i++) continue;
    FatWrite(file, part, sizeof part);
    FatClose(file);
    if (budget % 3 == 0) FatUnlink(path);
    if (budget % 7 == 0) FatRename(path, "A:\\moved");
  }
  FatFindClose(found);
  FatMkdir(folder + "New folder");
}

/** A small card with folders within folders and a file in several pieces. */
std::string MakeCard() {
  tMemoryCard card(std::vector<uint8_t>(320 * 512));
  FatAttach(0, &card);
  EXPECT_TRUE(FatFormatDrive(0, 0));
  const std::string content(9000, 'x');
  for (const char* path : {"A:\\One", "A:\\One\\Two", "A:\\One\\Two\\Three folders down"})
    EXPECT_TRUE(FatMkdir(path));
  for (const char* path : {"A:\\a file with a long name.txt", "A:\\One\\Two\\b.txt"}) {
    const int file = FatOpen(path, kFatWrite | kFatCreate);
    FatWrite(file, content.data(), int32_t(content.size()));
    FatClose(file);
  }
  FatAttach(0, nullptr);
  return {card.bytes.begin(), card.bytes.end()};
}

}  // namespace

/** Whatever is on a card, its files can be used or give an error. */
bool FuzzFatCard(std::span<const std::uint8_t> bytes) {
  tMemoryCard card({bytes.begin(), bytes.end()});
  FatAttach(0, &card);
  int budget = 200;
  if (FatMount(0)) Visit("A:\\", budget);
  FatRelease(0);
  FatAttach(0, nullptr);
  return true;
}
FUZZ(FuzzFatCard, {MakeCard()})
