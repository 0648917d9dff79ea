#include "kernel/host/can_bridge.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "bench/can_bus.h"
#include "bench/task_bench.h"
#include "kernel/host/can_driver.h"

namespace {

using enum tCanStatus;

class CanBridge : public testing::Test {
 protected:
  tCanBus bus;
  int handle = -1;

  void SetUp() override {
    bench::Wait(5);
    tCanDriver::SetLineSource([this] { return bus.Plug(); });
    CanBridgeInit();
  }
  void TearDown() override {
    CanBridgeClose(kCanHandle);
    tCanDriver::SetLineSource(nullptr);
  }
  void Start() {
    ASSERT_EQ(CanBridgeOpen(tCanIds::Extended, handle), Ok);
    ASSERT_EQ(CanBridgeSetOutputControl(handle, tCanOutput::Normal), Ok);
    ASSERT_EQ(CanBridgeSetAccept(handle, tCanAccept::ExtendedMask, 0), Ok);
    ASSERT_EQ(CanBridgeSetAccept(handle, tCanAccept::ExtendedCode, 0), Ok);
    ASSERT_EQ(CanBridgeSetBusParams(handle, kCan250Kbit), Ok);
  }
  static tCanFrame Frame(std::uint32_t id, std::uint8_t flags = tCanFrame::Extended) {
    return {flags, id, 2, {0xAB, 0xCD}, 0};
  }
};

TEST_F(CanBridge, CarriesALogInAndOut) {
  Start();
  ASSERT_TRUE(
      bus.Play("(100.000000) can0 09F80123#0102\n"
               "(100.250000) can0 1DEFFF01#FFFFFFFFFFFFFFFF\n"));
  tCanFrame frame;
  bench::Wait(20);
  EXPECT_EQ(CanBridgeRead(handle, frame), Ok);
  EXPECT_EQ(frame.id, 0x09F80123u);
  EXPECT_EQ(frame.length, 2);
  EXPECT_EQ(CanBridgeRead(handle, frame), NoMessage);
  bench::Wait(250);
  EXPECT_EQ(CanBridgeRead(handle, frame), Ok);
  EXPECT_EQ(frame.length, 8);

  EXPECT_EQ(CanBridgeWrite(handle, Frame(0x18EEFF01)), Ok);
  EXPECT_THAT(bus.TakeLog(), testing::EndsWith(") can0 18EEFF01#ABCD\n"));
}

TEST_F(CanBridge, FindsItsAdapterAgain) {
  Start();
  bus.PullOut();
  bus.Send(Frame(1));
  bench::Wait(1500);
  tCanFrame frame;
  EXPECT_EQ(CanBridgeRead(handle, frame), Ok);
  EXPECT_EQ(CanBridgeWrite(handle, Frame(0x18EEFF01)), Ok);
}

TEST_F(CanBridge, KeepsTheOldest255FramesOfAFlood) {
  Start();
  for (std::uint32_t id = 0; id < 300; ++id) bus.Send(Frame(id));
  bench::Wait(20);
  tCanFrame frame;
  for (std::uint32_t id = 0; id < 255; ++id) {
    ASSERT_EQ(CanBridgeRead(handle, frame), Ok);
    ASSERT_EQ(frame.id, id);
  }
  EXPECT_EQ(CanBridgeRead(handle, frame), NoMessage);
}

TEST_F(CanBridge, RefusesWhatTheStateDoesNotAllow) {
  tCanFrame frame;
  EXPECT_EQ(CanBridgeRead(kCanHandle, frame), InvalidHandle);
  Start();
  EXPECT_EQ(CanBridgeOpen(tCanIds::Extended, handle), AlreadyOpen);
  EXPECT_EQ(CanBridgeClose(1), InvalidHandle);
  EXPECT_EQ(CanBridgeSetAccept(handle, tCanAccept::StandardMask, 0), BadParameter);
  EXPECT_EQ(CanBridgeSetBusParams(handle, -1), BadParameter);
  EXPECT_EQ(CanBridgeSetBusParams(handle, 250000, {.segment1 = 9}), BadParameter);
  EXPECT_EQ(CanBridgeWrite(handle, Frame(1, tCanFrame::Standard)), BadParameter);
  EXPECT_EQ(CanBridgeWrite(handle, Frame(1, tCanFrame::Extended | tCanFrame::Remote)),
            BadParameter);
  EXPECT_EQ(CanBridgeSetOutputControl(handle, tCanOutput::Silent), Ok);
  EXPECT_EQ(CanBridgeWrite(handle, Frame(1)), InvalidHandle);
}

TEST_F(CanBridge, CanBeOpenedAgainWhenTheAdapterWasMissing) {
  tCanDriver::SetLineSource([] { return nullptr; });
  EXPECT_EQ(CanBridgeOpen(tCanIds::Extended, handle), InvalidHandle);
  tCanDriver::SetLineSource([this] { return bus.Plug(); });
  EXPECT_EQ(CanBridgeOpen(tCanIds::Extended, handle), Ok);
}

TEST_F(CanBridge, FilterLetsMatchingIdentifiersThrough) {
  Start();
  CanBridgeSetAccept(handle, tCanAccept::ExtendedMask, 0xFF);
  CanBridgeSetAccept(handle, tCanAccept::ExtendedCode, 0x23);
  bus.Send(Frame(0x124));
  bus.Send(Frame(0x123));
  bench::Wait(20);
  tCanFrame frame;
  EXPECT_EQ(CanBridgeRead(handle, frame), Ok);
  EXPECT_EQ(frame.id, 0x123u);
  EXPECT_EQ(CanBridgeRead(handle, frame), NoMessage);
  CanBridgeSetAccept(handle, tCanAccept::ExtendedMask, 0);
}

TEST_F(CanBridge, SendsThroughAnotherUnitAsItsClient) {
  Start();
  std::vector<std::uint32_t> passedOn;
  SetCanBridgeClient(
      [&](const tCanFrame& frame) {
        passedOn.push_back(frame.id);
        return Ok;
      },
      nullptr);
  const int before = tCanDriver::FramesSent();
  EXPECT_EQ(CanBridgeWrite(handle, Frame(0x123)), Ok);
  SetCanBridgeClient(nullptr, nullptr);
  EXPECT_EQ(CanBridgeWrite(handle, Frame(0x124)), Ok);
  EXPECT_EQ(passedOn, std::vector{0x123u});
  EXPECT_THAT(bus.TakeLog(), testing::EndsWith(") can0 00000124#ABCD\n"));
  EXPECT_EQ(tCanDriver::FramesSent(), before + 2);
}

TEST(CanLog, IsReadStrictly) {
  tCanBus bus;
  for (const char* line :
       {"can0 123#00", "(1.0) can0 123#00", "(1.000000) can0 1234#00", "(1.000000) can0 123#0",
        "(1.000000) can0 123##100", "(1.000000) can0 123#001122334455667788",
        "(1.000000) can0 12X#00", "(1.000000)"}) {
    EXPECT_FALSE(bus.Play(line)) << line;
  }
  EXPECT_TRUE(bus.Play("(1.000000) vcan0 7FF#\r\n\n"));
}

}  // namespace
