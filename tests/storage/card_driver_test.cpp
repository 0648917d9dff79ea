// A card in the adapter, from the file system through the card driver down to the wires.

#include "fat_card.h"
#include "image_card.h"
#include "storage/devices/card_crc.h"
#include "storage/devices/line_wire.h"
#include "storage/devices/parallel_port_card.h"

class CardDriver : public tFatCard {
 protected:
  CardDriver() {
    card = std::make_unique<tParallelPortCard>(0, std::make_unique<tImageCard>(image));
  }
  ~CardDriver() override { FatAttach(0, nullptr); }

  /** What the instrument does every second while it knows of no card. */
  bool Probe() {
    card->ProbeMedia();
    if (!card->IsMediaPresent()) return false;
    card->StartMedia();
    FatAttach(0, card.get());
    return true;
  }

  std::unique_ptr<tParallelPortCard> card;
};

TEST(CardCrc, MatchesTheCardMakersValues) {
  const uint8_t goIdle[] = {0x40, 0, 0, 0, 0};
  EXPECT_EQ(CommandCrc(goIdle), 0x95);
  EXPECT_EQ(BlockCrc(std::vector<uint8_t>(512, 0xFF)), 0x7FA1);
  const uint8_t digits[] = {'1', '2', '3', '4', '5', '6', '7', '8', '9'};
  EXPECT_EQ(BlockCrc(digits), 0x31C3);
}

TEST_F(CardDriver, FilesGoThroughToTheImage) {
  MakeImage(20 << 20);
  Run("mkfs.fat -F 16 %I; echo hello > %D/x; mcopy -i %I %D/x ::");
  ASSERT_TRUE(Probe());
  EXPECT_EQ(card->GetSectorCount(), 40960u);
  EXPECT_EQ(ReadCardFile("A:\\x"), "hello\n");
  const std::string content = Noise(100'000, 1);
  EXPECT_TRUE(WriteCardFile("A:\\track", content) && FatRelease(0));
  Run("mcopy -i %I ::track %D/track");
  std::ifstream track(folder + "/track", std::ios::binary);
  EXPECT_TRUE(std::string(std::istreambuf_iterator<char>(track), {}) == content);
}

TEST_F(CardDriver, CardsComeAndGo) {
  for (int i = 0; i < 25; i++) EXPECT_FALSE(Probe());  // an empty slot
  MakeImage(4 << 20);
  ASSERT_TRUE(Probe());
  ASSERT_TRUE(FatReformat(0) && WriteCardFile("A:\\x", "first"));
  const int32_t first = card->GetMediaId();
  EXPECT_EQ(card->GetMediaId(), first);  // though it was written to

  Run("cp %I %D/other; mv %D/other %I");
  EXPECT_NE(card->GetMediaId(), first);

  std::filesystem::remove(image);
  EXPECT_EQ(card->GetMediaId(), -1);
  EXPECT_FALSE(Probe());
}

TEST_F(CardDriver, LargeCardsHaveSectorsOf512BytesToo) {
  MakeImage(int64_t(3) << 30);  // such a card has blocks of 2048 bytes
  ASSERT_TRUE(Probe());
  EXPECT_EQ(card->GetSectorCount(), 3u << 21);
  ASSERT_TRUE(FatFormatDrive(0, 0) && WriteCardFile("A:\\x", "content") && FatRelease(0));
  EXPECT_EQ(ReadCardFile("A:\\x"), "content");
}

/** A wire with a loose contact: some of the blocks arrive damaged, on either side. */
class tNoisyWire : public tSpiWire {
 public:
  tNoisyWire(const std::string& image, int damageEvery) : card(image), damageEvery(damageEvery) {}
  bool Open() override { return card.Open(); }
  uint8_t Exchange(uint8_t out) override { return card.Exchange(out); }
  void Idle(int cycles) override { card.Idle(cycles); }
  void Receive(uint8_t* out, size_t count) override {
    card.Receive(out, count);
    if (IsDamaged(count)) out[count / 2] ^= 0x10;
  }
  void Send(const uint8_t* data, size_t count) override {
    std::vector<uint8_t> sent(data, data + count);
    if (IsDamaged(count)) sent[count / 2] ^= 0x10;
    card.Send(sent.data(), count);
  }

 private:
  bool IsDamaged(size_t count) { return count > 100 && ++blocks % damageEvery == 0; }

  tImageCard card;
  const int damageEvery;
  int blocks = 0;
};

TEST_F(CardDriver, DamagedBlocksAreSentAgainOrFail) {
  MakeImage(4 << 20);
  Run("mkfs.fat -F 12 %I; head -c 100000 /dev/urandom > %D/x; mcopy -i %I %D/x ::");
  std::ifstream file(folder + "/x", std::ios::binary);
  const std::string content(std::istreambuf_iterator<char>(file), {});
  for (const int damageEvery : {3, 1}) {
    FatAttach(0, nullptr);
    card = std::make_unique<tParallelPortCard>(0, std::make_unique<tNoisyWire>(image, damageEvery));
    ASSERT_TRUE(Probe());
    EXPECT_EQ(ReadCardFile("A:\\x") == content, damageEvery == 3);
    EXPECT_EQ(WriteCardFile("A:\\y", content), damageEvery == 3);
    std::vector<uint8_t> sector(512);
    EXPECT_EQ(card->WriteSectors(8000, sector.data(), 1), damageEvery == 3);
  }
}

/** An adapter whose lines lead to a card made of an image. */
class tAdapter : public host::tPortLines {
 public:
  explicit tAdapter(const std::string& image) : card(image) {}
  void Write(uint8_t lines) override {
    const bool rises = lines & ~last & 0x80;
    last = lines;
    if (!rises) return;
    if (!(lines & 0x02)) return card.Idle(1);
    if (bit == 0) card.Receive(&in, 1);
    out = uint8_t(out << 1 | !(lines & 1));
    fromCard = in >> (7 - bit) & 1;
    bit = (bit + 1) % 8;
    if (bit == 0) card.Send(&out, 1);
  }
  uint8_t Read() override { return fromCard ? 0 : 0x20; }

 private:
  tImageCard card;
  uint8_t last = 0, in = 0, out = 0;
  bool fromCard = true;
  int bit = 0;
};

TEST_F(CardDriver, RealCardsAreReachedLineByLine) {
  MakeImage(2 << 20);
  Run("mkfs.fat %I; head -c 20000 /dev/zero > %D/x; mcopy -i %I %D/x ::");
  card = std::make_unique<tParallelPortCard>(
      0, std::make_unique<tLineWire>(std::make_unique<tAdapter>(image), 0));
  ASSERT_TRUE(Probe());
  EXPECT_TRUE(ReadCardFile("A:\\x") == std::string(20'000, '\0'));
  EXPECT_TRUE(WriteCardFile("A:\\y", "y") && ReadCardFile("A:\\y") == "y");

  card = std::make_unique<tParallelPortCard>(0, std::make_unique<tLineWire>(nullptr, 0));
  EXPECT_FALSE(Probe());  // somebody else has the adapter
}
