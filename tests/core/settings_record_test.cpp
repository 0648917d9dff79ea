#include "core/settings_record.h"

#include <gmock/gmock.h>

#include <array>

namespace {

using testing::ElementsAre;

struct tDepthAlarm {
  bool on = false;
  float depth = 1;
  void Fields(auto& record) { record.Int32(on).Float(depth); }
};

struct tSample {
  enum class tStyle { Beeps, Songs } style = tStyle::Songs;
  std::array<int, 3> palette = {3, 3, 5};
  tDepthAlarm shallow;
  tString name = "Čáp";

  void Fields(auto& record) { record.Int16(style, palette).Part(shallow).Text(name); }
  void Mend() {
    if (style > tStyle::Songs) style = tStyle::Beeps;
  }
};

struct tLong {
  std::vector<int> values;
  void Fields(auto& record) { record.Int32(values); }
};

int told;
constexpr tSettingsRecord<tSample> kSample{.number = 150, .onSave = [](const tSample&) { ++told; }};

std::vector<std::uint8_t> StoredBytes(int record, int subRecord = 0) {
  tMemoryStream stream;
  SettingsStore().ReadSetting(record, subRecord, stream);
  return {stream.Bytes().begin(), stream.Bytes().end()};
}

void StoreBytes(int record, const tByteArray& bytes) {
  SettingsStore().WriteSetting(record, 0, tMemoryStream(bytes));
}

class SettingsRecord : public testing::Test {
 protected:
  void SetUp() override { SetSettingsStore(nullptr); }
};

TEST_F(SettingsRecord, SavesAndLoadsInItsOrder) {
  tSample sample;
  sample.palette = {1, -2, 3};
  sample.shallow = {true, 2.5f};
  told = 0;
  EXPECT_TRUE(kSample.Save(sample, 7));
  EXPECT_EQ(told, 1);
  EXPECT_THAT(StoredBytes(150, 7),
              ElementsAre(1, 0, 1, 0, 0xFE, 0xFF, 3, 0, 1, 0, 0, 0, 0, 0, 0x20, 0x40, 9, 0, 0, 0,
                          '|', '1', '|', 0x82, '|', '0', '|', 0xE1, 'p'));
  const tSample loaded = kSample.Load(7);
  EXPECT_EQ(loaded.palette, sample.palette);
  EXPECT_EQ(loaded.shallow.depth, 2.5f);
  EXPECT_EQ(loaded.name, sample.name);
}

TEST_F(SettingsRecord, MissingOrShortOnesAreCompletedByDefaults) {
  EXPECT_FALSE(kSample.LoadStored());
  EXPECT_TRUE(StoredBytes(150).empty());
  StoreBytes(150, {0, 0, 9, 0});
  const tSample loaded = kSample.Load();
  EXPECT_EQ(loaded.style, tSample::tStyle::Beeps);
  EXPECT_THAT(loaded.palette, ElementsAre(9, 3, 5));
  EXPECT_GT(StoredBytes(150).size(), 4u);

  constexpr tSettingsRecord<tDepthAlarm> kLeft{.number = 151,
                                               .whenMissing = tSettingsRecord<tDepthAlarm>::Leave};
  EXPECT_EQ(kLeft.Load().depth, 1);
  EXPECT_TRUE(StoredBytes(151).empty());
}

TEST_F(SettingsRecord, DamageIsMendedBeforeUse) {
  StoreBytes(150, {77, 0});
  EXPECT_EQ(kSample.Load().style, tSample::tStyle::Beeps);
}

TEST_F(SettingsRecord, ARecordThatOutgrowsTheStoreLeavesTheOldOne) {
  constexpr tSettingsRecord<tLong> kLong{.number = 152};
  EXPECT_TRUE(kLong.Save({std::vector(1024, 1)}));
  EXPECT_FALSE(kLong.Save({std::vector(1025, 2)}));
  EXPECT_EQ(StoredBytes(152).size(), 4096u);
  EXPECT_EQ(StoredBytes(152)[0], 1);
}

}  // namespace
