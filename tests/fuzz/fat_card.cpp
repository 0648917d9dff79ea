// links: storage
#include <algorithm>

#include "fuzz/fuzz.h"
#include "storage/devices/sector_device.h"
#include "storage/fat/fat_files.h"

namespace {

class tMemoryCard : public tSectorDevice {
 public:
  explicit tMemoryCard(std::vector<uint8_t> bytes)
      : tSectorDevice(VolumeTypeSdCard), bytes(std::move(bytes)) {}
  bool IsMediaPresent() override { return true; }
  int32_t GetMediaId() override { return 1; }
  uint32_t GetSectorCount() override { return uint32_t(bytes.size() / kSectorSize); }
  int GetMaxReadSectors() override { return 64; }
  int GetMaxWriteSectors() override { return 64; }
  bool ReadSectors(uint32_t first, int count, uint8_t* out) override {
    std::copy_n(bytes.begin() + first * kSectorSize, count * kSectorSize, out);
    return true;
  }
  int WriteSectors(uint32_t first, const uint8_t* data, int count) override {
    std::copy_n(data, count * kSectorSize, bytes.begin() + first * kSectorSize);
    return count;
  }
  std::vector<uint8_t> bytes;
};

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
