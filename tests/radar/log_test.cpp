#include <gtest/gtest.h>

#include "core/little_endian.h"
#include "radar/logs/radar_player.h"

namespace {

tByteArray Spoke(std::uint8_t mark, int blockSize = 300, float scale = 0.01F, int samples = 240) {
  return EncodeSpoke({1, scale, tByteArray(samples, mark)}, blockSize);
}

/** The marks of the first five spokes, '-' where it cannot go on; empty if it does not open. */
std::string Played(int blockSize, std::initializer_list<tByteArray> blocks) {
  tByteArray bytes = tRadarLogHeader{0, blockSize}.Encode();
  for (const tByteArray& block : blocks) bytes.insert(bytes.end(), block.begin(), block.end());
  const tRefArray<std::uint8_t> file(static_cast<int>(bytes.size()));
  std::ranges::copy(bytes, file.Get());
  tRadarPlayer player;
  if (!player.Open(file)) return "";
  std::string marks;
  while (marks.size() < 5) {
    const auto record = player.Next();
    marks += record ? static_cast<char>(std::get<tRadarSpoke>(*record).samples.back()) : '-';
  }
  return marks;
}

TEST(RadarLog, PlaysInALoopUpToWhatIsDamaged) {
  EXPECT_EQ(Played(300, {Spoke('a'), Spoke('b'), tByteArray(299, 2)}), "ababa");
  EXPECT_EQ(Played(800, {Spoke('a', 800), Spoke('b', 800)}), "ababa");
  EXPECT_EQ(Played(18, {Spoke('a', 18), Spoke('b', 18)}), "ababa");
  EXPECT_EQ(Played(300, {Spoke('a'), Spoke('b'), tByteArray(300, 7), Spoke('c')}), "ababa");
  EXPECT_EQ(Played(4096, {Spoke('a', 4096, 1, 1024), Spoke('b', 4096, 1, 1025)}), "aaaaa");
  EXPECT_EQ(Played(300, {Spoke('a', 300, 0), Spoke('b')}), "-----");
  for (const int size : {-300, 0, 17, 301, 4097}) EXPECT_EQ(Played(size, {Spoke('a')}), "") << size;
}

TEST(RadarLog, HasItsFieldsWhereReadersLookForThem) {
  const tByteArray header = tRadarLogHeader{77, 800, {"Unit"}}.Encode();
  EXPECT_EQ(tByteArray(header.begin(), header.begin() + 18),
            (tByteArray{1, 0, 0xFF, 3, 0, 0, 77, 0, 0, 0, 0x20, 3, 0, 0, 4, 0, 0, 0}));
  EXPECT_EQ(header.size(), 14U + 8 + 7 * 11);

  const tByteArray spoke = Spoke(192, 800);
  EXPECT_EQ(LoadLittle<float>(&spoke[5]), 1);
  EXPECT_EQ(LoadLittle<std::int32_t>(&spoke[13]), 240);
  EXPECT_EQ(std::count(spoke.begin() + 17, spoke.end(), 0), 543);

  const tByteArray nav =
      EncodeNavRecord({9, {{11, 22}, true, 6, 2, {5, false}}, {{30, true}}}, 300);
  EXPECT_EQ(tByteArray(nav.begin(), nav.begin() + 21),
            (tByteArray{1, 63, 0, 0, 0, 59, 0, 0, 0, 9, 0, 0, 0, 11, 0, 0, 0, 22, 0, 0, 0}));
  EXPECT_EQ(LoadLittle<float>(&nav[33]), 30);
  const tRadarLogPosition boat = std::get<tRadarNavRecord>(DecodeRadarBlock(nav).value()).boat;
  EXPECT_TRUE(boat.isValid && !boat.altitude.isValid && boat.knots == 6 && boat.course == 2);
}

}  // namespace
