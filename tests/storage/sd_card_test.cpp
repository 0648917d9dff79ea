// The instrument's own card slot, with a controller that plays the card as well.

#include "storage/devices/sd_card.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <vector>

#include "core/little_endian.h"
#include "storage/fat/fat_files.h"

namespace {

class tPlayedCard : public tSdController {
 public:
  explicit tPlayedCard(tCardKind kind) : kind(kind), bytes(4 << 20) {
    csd[5] = 0x09;  // blocks of 512 bytes
    SetRegisterBits(csd, 118, 112, 0x26);
    SetRegisterBits(csd, 73, 62, 2047);
    SetRegisterBits(csd, 49, 47, 0);
    SetRegisterBits(csd, 25, 22, 9);
    std::memcpy(&cid[3], "CARD12", 6);
  }

  void SelectSlot(int) override {}
  void SetDivider(int value) override { divider = value; }
  void SetDataLines(int value) override { lines = value; }
  void Reset() override { status = 0; }
  uint32_t Status() override {
    const bool hasWords = isWriting || word < 128;
    return status | (transfers && hasWords ? uint32_t(kSdFifoReady) : 0);
  }
  void ClearStatus() override { status = 0, transfers = false; }
  std::array<uint32_t, 4> Response() override { return response; }
  void StartRead(int) override { isWriting = false; }
  void StartWrite(int) override { isWriting = true; }
  void Pause(int) override {}

  void Send(uint8_t command, uint32_t argument, tResponse) override {
    status = kSdCommandSent;
    if (kind == tCardKind::None && command != 0) return;
    if (command == 1 && kind != tCardKind::Mmc) return;
    status |= kSdResponseReady | kSdBusyEnded;
    response = {4 << 9 | 1 << 8};  // waits for transfers and is ready
    switch (command) {
      case 1:
        response = {0x80FF8000};
        break;
      case 2:
        Answer(cid);
        break;
      case 3:
        response = {0x1234u << 16};
        break;
      case 9:
        Answer(csd);
        break;
      case 17:
      case 24:
        address = argument;
        word = 0;
        transfers = true;
        if (command == 17 && failures > 0) failures--, status |= kSdCrcError;
        break;
      case 41:
        response = {powerUpRounds-- > 0 ? 0x00FF8000 : 0x80FF8000};
        break;
    }
  }
  uint32_t ReadFifo() override { return LoadLittle<uint32_t>(&bytes[address + 4 * word++]); }
  void WriteFifo(uint32_t value) override {
    if (word < 128) StoreLittle(&bytes[address + 4 * word++], value);
  }

  tCardKind kind;
  std::vector<uint8_t> bytes;
  tCardRegister csd{}, cid{};
  int failures = 0;  // blocks that arrive damaged
  int powerUpRounds = 0;
  int divider = 0;
  int lines = 0;

 private:
  void Answer(const tCardRegister& from) {
    for (size_t i = 0; i < 4; i++)
      response[i] = uint32_t(from[i * 4]) << 24 | from[i * 4 + 1] << 16 | from[i * 4 + 2] << 8 |
                    from[i * 4 + 3];
  }
  uint32_t status = 0;
  std::array<uint32_t, 4> response{};
  bool transfers = false;
  bool isWriting = false;
  uint32_t address = 0;
  size_t word = 0;
};

}  // namespace

TEST(SdCard, TellsOfItselfAndKeepsFiles) {
  for (const tCardKind kind : {tCardKind::Sd, tCardKind::Mmc}) {
    tPlayedCard played(kind);
    tSdCardVolume card(0, 0, played);
    EXPECT_FALSE(card.IsMediaPresent());
    card.ProbeMedia();
    ASSERT_TRUE(card.IsMediaPresent());
    EXPECT_EQ(card.GetSectorCount(), 8192u);
    EXPECT_EQ(played.lines, kind == tCardKind::Sd ? 4 : 1);
    EXPECT_EQ(played.divider, 1);  // 18.75 MHz
    EXPECT_EQ(card.GetMediaInfo().productName, kind == tCardKind::Sd ? "CARD1" : "CARD12");
    EXPECT_EQ(CardInfo(0).status, "Initizalized");
    EXPECT_EQ(CardInfo(0).accessTimeNs, 1'500'000u);
    FatAttach(0, &card);
    EXPECT_TRUE(FatReformat(0) && FatMkdir("A:\\f") && FatIsDirectory("A:\\f"));
    FatAttach(0, nullptr);
  }
}

TEST(SdCard, DamagedBlocksAreReadAgainOrFail) {
  tPlayedCard played(tCardKind::Sd);
  tSdCardVolume card(0, 0, played);
  card.ProbeMedia();
  played.bytes[512] = 42;
  uint8_t sector[512];
  played.failures = 10;
  EXPECT_TRUE(card.ReadSectors(1, 1, sector));
  EXPECT_EQ(sector[0], 42);
  EXPECT_EQ(played.lines, 1);  // the last tries are made with a single line
  played.failures = 11;
  EXPECT_FALSE(card.ReadSectors(1, 1, sector));
  EXPECT_FALSE(card.ReadSectors(8192, 1, sector));
}

TEST(SdCard, EmptySlotsAndUnusableCardsStayAbsent) {
  tPlayedCard none(tCardKind::None);
  tSdCardVolume slot(1, 0, none);
  slot.ProbeMedia();
  EXPECT_FALSE(slot.IsMediaPresent());
  EXPECT_EQ(slot.GetMediaId(), -1);

  tPlayedCard large(tCardKind::Sd);
  SetRegisterBits(large.csd, 83, 80, 12);  // blocks of 4096 bytes
  SetRegisterBits(large.csd, 25, 22, 12);
  tSdCardVolume refused(1, 0, large);
  refused.ProbeMedia();
  EXPECT_FALSE(refused.IsMediaPresent());
}

TEST(CardRegisters, TellTheSize) {
  const struct {
    uint32_t version, lengthBits, size, multiplier, sectors;
  } cases[] = {{0, 9, 4095, 7, 2'097'152}, {0, 10, 4095, 7, 4'194'304}, {1, 9, 7579, 0, 7'761'920}};
  for (const auto& test : cases) {
    tCardRegister csd{};
    SetRegisterBits(csd, 127, 126, test.version);
    SetRegisterBits(csd, 83, 80, test.lengthBits);
    if (test.version == 1) {
      SetRegisterBits(csd, 69, 48, test.size);
    } else {
      SetRegisterBits(csd, 73, 62, test.size);
      SetRegisterBits(csd, 49, 47, test.multiplier);
    }
    EXPECT_EQ(ReadCsd(csd, tCardKind::Sd).sectorCount, test.sectors);
  }
}
