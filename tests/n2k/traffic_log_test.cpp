#include "n2k/traffic_log.h"

#include "storage/fat_card.h"

namespace {

constexpr const char* kLog = "A:\\DebugNMEA2k.txt";

class TrafficLog : public tFatCard {
 protected:
  ~TrafficLog() override { EnableN2kTrafficLog(false); }
};

TEST_F(TrafficLog, GoesOntoTheCardWhileItIsOn) {
  InsertNew(8 << 20);
  WriteN2kTrafficLog("too early\n");
  EnableN2kTrafficLog(true);
  EXPECT_EQ(ReadCardFile(kLog), "");
  const std::string line(100, 'x');
  for (int i = 0; i < 100; ++i) WriteN2kTrafficLog(line);
  EXPECT_GE(ReadCardFile(kLog).size(), 8192u);
  EnableN2kTrafficLog(true);
  WriteN2kTrafficLog("end\n");
  EnableN2kTrafficLog(false);
  WriteN2kTrafficLog("too late\n");
  EXPECT_EQ(ReadCardFile(kLog).size(), 10004u);

  EXPECT_FALSE(StartN2kTrafficLog());
  EnableN2kTrafficLog(true);
  EXPECT_TRUE(StartN2kTrafficLog());
}

TEST_F(TrafficLog, KeepsTheChoiceWithoutACard) {
  EnableN2kTrafficLog(true);
  WriteN2kTrafficLog("nowhere\n");
  FlushN2kTrafficLog();
  EXPECT_TRUE(StartN2kTrafficLog());
}

TEST(TrafficLogLine, ShowsAFrameInNumbersAndLetters) {
  const tCanFrame heading{tCanFrame::Extended, 0x09F1120C, 8, {1, 2, 3, '4', 'x', 6, 7, 0xFF}, 99};
  EXPECT_EQ(TrafficLogLine(heading, false),
            "0x1F112\t\t0C\t01  02  03  34  78  06  07  FF\t...4x...\t99\r\n");
}

}  // namespace
