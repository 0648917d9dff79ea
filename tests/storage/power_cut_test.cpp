// The PC's power fails: of what was written since the last sync, any part may be lost.

#include "fat_card.h"
#include "fuzz/memory_card.h"

namespace {

class tUnsafeCard : public tMemoryCard {
 public:
  using tMemoryCard::tMemoryCard;

  int WriteSectors(uint32_t first, const uint8_t* data, int count) override {
    for (int i = 0; i < count; i++)
      writes.push_back({first + uint32_t(i), {data + i * 512, data + (i + 1) * 512}});
    return tMemoryCard::WriteSectors(first, data, count);
  }
  bool Sync() override {
    syncs.push_back(writes.size());
    return true;
  }

  struct tWrite {
    uint32_t sector;
    std::vector<uint8_t> data;
  };
  std::vector<tWrite> writes;
  std::vector<size_t> syncs;  // how many writes came before each
};

bool Save(const std::string& content) {
  return WriteCardFile("A:\\Data.usr~", content) && FatReplace("A:\\Data.usr~", "A:\\Data.usr");
}

TEST(PowerCut, ABackupIsWholeAsItWasOrAsItShallBe) {
  const std::string old = Noise(20'000, 1), fresh = Noise(30'000, 2), next = Noise(25'000, 3);
  tUnsafeCard card(std::vector<uint8_t>(2048 * 512));
  FatAttach(0, &card);
  ASSERT_TRUE(FatFormatDrive(0, 0) && Save(old) && FatRelease(0));
  const std::vector<uint8_t> before = card.bytes;
  card.writes.clear();
  card.syncs.clear();
  ASSERT_TRUE(Save(fresh));
  const size_t saved = card.syncs.back();

  std::minstd_rand random(1);
  for (int cut = 0; cut < 500; cut++) {
    const size_t done = random() % (card.writes.size() + 1);
    size_t safe = 0;
    for (const size_t sync : card.syncs) safe = sync <= done ? sync : safe;
    tMemoryCard left(before);
    for (size_t i = 0; i < done; i++) {
      const tUnsafeCard::tWrite& write = card.writes[i];
      if (i < safe || random() % 2) left.WriteSectors(write.sector, write.data.data(), 1);
    }
    FatAttach(0, &left);
    const std::string found = ReadCardFile("A:\\Data.usr");
    ASSERT_TRUE(found == fresh || (done < saved && found == old)) << "cut " << cut;
    ASSERT_TRUE(Save(next) && FatRelease(0) && ReadCardFile("A:\\Data.usr") == next) << cut;
  }
  FatAttach(0, nullptr);
}

}  // namespace
