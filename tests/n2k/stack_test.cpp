#include <gmock/gmock.h>

#include <fstream>

#include "n2k/can/maker_messages.h"
#include "n2k/can/standard_messages.h"
#include "n2k/wire.h"
#include "nav/gps/position_report.h"
#include "userdata/waypoint.h"

namespace {

using testing::ElementsAre;
using tData = std::vector<std::uint8_t>;

constexpr std::uint8_t kUs = 5, kPeer = 9, kStranger = 33;
const std::uint64_t kName = tNameFields{.uniqueNumber = 77, .deviceInstance = 10}.ToWire();

tData NameBytes(std::uint64_t name) { return BytesOf(tN2kMessage().Put<std::uint64_t>(name)); }

TEST(AddressClaim, LowerNameWinsAndTheOtherMovesOn) {
  for (const bool isLower : {true, false}) {
    tWire wire;
    auto& first = wire.Add(kName, 251);
    wire.Run(200);
    EXPECT_FALSE(first.stack.Send(DepthMessage(1, 0)));
    wire.Run(300);
    auto& second = wire.Add(isLower ? kName + 1 : kName - 1, 251);
    wire.Run(800);
    EXPECT_EQ(first.stack.OwnAddress(), isLower ? 251 : 0);
    EXPECT_EQ(second.stack.OwnAddress(), isLower ? 0 : 251);
  }
}

TEST(AddressClaim, AnAddressThatTwoHoldIsClaimedAgain) {
  tWire cut;
  auto& second = cut.Add(kName + 1, kUs);
  cut.Run(500);
  ASSERT_EQ(second.stack.OwnAddress(), kUs);
  // Now the first unit's end of the bus is plugged in.
  cut.sent.clear();
  for (int tenth = 0; tenth < 15; ++tenth) {
    cut.Inject({kDepthPgn, 3, kEverybody, kUs}, {0, 1, 0, 0, 0, 0, 0, 0xFF});
    cut.Run(100);
  }
  ASSERT_EQ(cut.sent.size(), 2U) << "once a second is enough";
  EXPECT_EQ(cut.sent[0].id, 0x18EEFF00U + kUs);
  cut.Inject({kAddressClaimPgn, 6, kEverybody, kUs}, NameBytes(kName));
  cut.Run(500);
  EXPECT_EQ(second.stack.OwnAddress(), kUs + 1);
}

TEST(AddressClaim, IsToldAgainToWhoAsksMeanwhile) {
  tWire wire;
  auto& node = wire.Add(kName, kUs);
  while (wire.sent.empty()) wire.Run(5);
  wire.Run(100);
  wire.Inject({kRequestPgn, 6, kEverybody, kStranger}, {0x00, 0xEE, 0x00});
  wire.Run(165);
  EXPECT_EQ(wire.sent.size(), 2U);
  EXPECT_EQ(node.stack.OwnAddress(), kUs) << "which takes no longer for that";
}

TEST(AddressClaim, WithEveryAddressTakenItOnlySaysSo) {
  tWire wire;
  auto& node = wire.Add(kName, kUs);
  wire.isLost = [&](const tCanFrame& frame) {
    const auto address = static_cast<std::uint8_t>(frame.id);
    if (address != kNullAddress)
      wire.Inject({kAddressClaimPgn, 6, kEverybody, address}, NameBytes(1));
    return false;
  };
  wire.Run(3000);
  EXPECT_EQ(node.stack.OwnAddress(), kNullAddress);
  EXPECT_EQ(wire.sent.size(), 253U);
  wire.sent.clear();
  wire.Inject({kRequestPgn, 6, kEverybody, kStranger}, {0x00, 0xEE, 0x00});
  wire.Inject({kRequestPgn, 6, kEverybody, kStranger}, {0x14, 0xF0, 0x01});
  wire.Run(200);
  ASSERT_EQ(wire.sent.size(), 1U);
  EXPECT_EQ(wire.sent[0].id, 0x18EEFFFEU);
}

class Stack : public testing::Test {
 protected:
  Stack() {
    wire.Run(500);
    wire.sent.clear();
  }

  std::vector<tData> Sent() {
    std::vector<tData> data;
    for (const auto& frame : wire.sent)
      data.emplace_back(frame.data.begin(), frame.data.begin() + frame.length);
    wire.sent.clear();
    return data;
  }
  void Control(tData data) {
    data.insert(data.end(), {0x14, 0xF0, 0x01});
    wire.Inject({kTransportControlPgn, 6, kUs, kStranger}, data);
    wire.Run(50);
  }

  tWire wire;
  tWire::tNode& us = wire.Add(kName, kUs, "A name that is longer than the field for it");
  tWire::tNode& peer = wire.Add(kName + 1, kPeer);
  tTransferStatus status;
};

TEST_F(Stack, ObeysACommandedAddressOnlyForItsOwnName) {
  for (const auto& [name, address] : {std::pair{kName ^ 64, 40}, {kName, 252}, {kName, 41}}) {
    EXPECT_EQ(us.stack.OwnAddress(), kUs);
    peer.stack.SendByTransport(
        tN2kMessage({kCommandedAddressPgn}).Put<std::uint64_t>(name).Byte(address));
    wire.Run(500);
  }
  EXPECT_EQ(us.stack.OwnAddress(), 41);
}

TEST_F(Stack, AnswersRequests) {
  peer.stack.Send(IsoRequest(kProductInformationPgn, kUs));
  peer.stack.Send(IsoRequest(kPgnListPgn, kUs));
  wire.Run(50);
  ASSERT_EQ(peer.heard.size(), 3U);
  EXPECT_EQ(peer.heard[0].Size(), 134U);
  EXPECT_EQ(peer.heard[0].Text(4, 32), "A name that is longer than the");
  EXPECT_EQ(peer.heard[1].Size(), 34U);
  EXPECT_EQ(peer.heard[2].Size(), 100U);
  EXPECT_EQ(peer.heard[2].destination, kPeer);

  wire.sent.clear();
  for (const std::uint8_t to : {kEverybody, std::uint8_t{77}, kUs}) {
    wire.Inject({kRequestPgn, 6, to, kStranger}, {0x02, 0xFD, 0x01});
  }
  wire.Run(10);
  EXPECT_EQ(wire.sent.at(0).id, 0x18E82105U);
  EXPECT_THAT(Sent(), ElementsAre(tData{1, 255, 255, 255, 255, 0x02, 0xFD, 0x01}));
}

TEST_F(Stack, ComparesItsNameWithARequest) {
  const struct {
    tData pairs;
    std::uint8_t interval;
    tData objection;  // from its fifth byte on; none for a claim
  } cases[] = {
      {{3, 5, 205, 3, 2, 4, 1}, 0xFF, {}},
      {{3, 2, 0xE4, 0x07, 7, 61, 9, 4}, 0xFF, {0, 3, 0x30, 0xF0}},
      {{2, 1, 77, 0, 0, 5, 205}, 0xFF, {0, 2, 0x01}},
      {{1, 5, 205}, 0x10, {0x30, 1, 0xF0}},
      {{4, 5, 205, 2, 0xE4}, 0xFF, {0, 4, 0x10, 0x11}},  // it breaks off
  };
  for (const auto& c : cases) {
    tN2kMessage request({kGroupFunctionPgn, 3, kUs});
    peer.stack.Send(
        request.Byte(0).PutPgn(kAddressClaimPgn).Byte(c.interval).Unused(5).Append(c.pairs));
    wire.Run(30);
    EXPECT_EQ(wire.sent.back().id == 0x18EEFF05, c.objection.empty());
    if (c.objection.empty()) continue;
    EXPECT_THAT(peer.heard.back().Bytes().subspan(4), testing::ElementsAreArray(c.objection));
  }
}

TEST_F(Stack, FastPacketsOfEveryLengthArriveInOrderThoughTheDriverBalks) {
  for (int size = 0; size <= 223; ++size) {
    us.framesUntilRefusal = size % 5;
    const tN2kMessage message = Counting({kWaypointListPgn}, size);
    wire.sent.clear();
    ASSERT_TRUE(us.stack.Send(message));
    wire.Run(15);
    EXPECT_EQ(wire.sent.at(0).data[0], size % 8 << 5);
    EXPECT_EQ(BytesOf(peer.heard.at(static_cast<std::size_t>(size))), BytesOf(message));
  }
  EXPECT_FALSE(us.stack.Send(Counting({kWaypointListPgn}, 224)));
}

TEST_F(Stack, SendsNothingOldWhenItIsPluggedInAgain) {
  us.isPulledOut = true;
  us.stack.Send(Counting({kWaypointListPgn}, 20));
  wire.Run(2500);
  us.stack.Send(Counting({kWaypointListPgn}, 30));
  wire.Run(1500);
  us.isPulledOut = false;
  wire.Run(50);
  ASSERT_EQ(peer.heard.size(), 1U);
  EXPECT_EQ(peer.heard[0].Size(), 30U);
}

TEST_F(Stack, DropsFastPacketsThatAreNotWhole) {
  const tData first = {0x20, 14, 1, 2, 3, 4, 5, 6}, second = {0x21, 7, 8, 9, 10, 11, 12, 13};
  const tData last = {0x22, 14}, pause = {};
  const struct {
    std::vector<tData> frames;
    bool arrives;
  } cases[] = {
      {{first, second, last}, true},
      {{first, last, second, last}, false},
      {{first, second, first, second, last}, true},
      {{first, {0x41, 0, 0, 0, 0, 0, 0, 0}, second, last}, true},  // of another sequence
      {{first, second, pause, last}, false},
      {{first, {0x21, 7, 8}, {0x22, 1, 1, 1, 1, 1, 1, 1}}, false},
      {{first, {0x20, 255, 1, 2, 3, 4, 5, 6}, second, last}, false},
  };
  for (const auto& c : cases) {
    us.heard.clear();
    for (const tData& frame : c.frames) {
      wire.Inject({kEngineDynamicPgn, 2, kEverybody, kStranger}, frame);
      wire.Inject({kEngineDynamicPgn, 2, kEverybody, kStranger + 1}, first);  // never finished
      wire.Run(frame.empty() ? 770 : 5);
    }
    ASSERT_EQ(us.heard.size(), c.arrives);
    if (c.arrives) {
      EXPECT_THAT(BytesOf(us.heard[0]), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14));
    }
  }
}

TEST_F(Stack, TransportsEveryLengthToOneAndToAll) {
  for (int size = 9; size <= 500; ++size) {
    for (const std::uint8_t to : {kPeer, kEverybody}) {
      if (to == kEverybody && size > 30 && size < 497) continue;
      const tN2kMessage message = Counting({kGroupFunctionPgn, 6, to}, size);
      peer.heard.clear();
      ASSERT_TRUE(us.stack.SendByTransport(message, &status));
      for (int ms = 0; ms < 5000 && status == tTransferState::Pending; ms += 5) wire.Run(5);
      ASSERT_EQ(status, tTransferState::Delivered) << size;
      ASSERT_EQ(BytesOf(peer.heard.at(0)), BytesOf(message));
    }
  }
}

TEST_F(Stack, TransfersCrossAndTakeTurns) {
  us.stack.SendByTransport(Counting({kGroupFunctionPgn, 6, kPeer}, 100));
  us.stack.SendByTransport(Counting({kGroupFunctionPgn, 6, kPeer}, 20), &status);
  peer.stack.SendByTransport(Counting({kGroupFunctionPgn, 6, kUs}, 50));
  wire.Run(500);
  EXPECT_EQ(status, tTransferState::Delivered);
  ASSERT_EQ(peer.heard.size(), 2U);
  EXPECT_EQ(peer.heard[0].Size(), 100U);
  EXPECT_EQ(us.heard.at(0).Size(), 50U);
}

TEST_F(Stack, ALostFrameNeverPassesForADelivery) {
  constexpr int kFrames = 10;  // request, three grants, five packets, acknowledgement
  for (int lost = 0; lost < kFrames; ++lost) {
    wire.isLost = [n = 0, lost](auto&) mutable { return n++ == lost; };
    peer.heard.clear();
    us.stack.SendByTransport(Counting({kGroupFunctionPgn, 6, kPeer}, 33), &status);
    wire.Run(3000);
    EXPECT_EQ(status, tTransferState::Failed) << lost;
    EXPECT_EQ(peer.heard.size(), lost == kFrames - 1);
    EXPECT_FALSE(us.stack.IsBusy() || peer.stack.IsBusy());
  }
}

TEST_F(Stack, FollowsGrantsOnlyWithinTheMessage) {
  us.stack.SendByTransport(Counting({kProductInformationPgn, 6, kStranger}, 15), &status);
  wire.Run(10);
  EXPECT_THAT(Sent(), ElementsAre(tData{16, 15, 0, 3, 255, 0x14, 0xF0, 0x01}));
  Control({17, 2, 0, 255, 255});
  Control({17, 2, 2, 255, 255});
  EXPECT_TRUE(Sent().empty());
  Control({17, 200, 1, 255, 255});
  EXPECT_EQ(Sent().size(), 3U);
  Control({17, 9, 3, 255, 255});
  EXPECT_THAT(Sent(), ElementsAre(tData{3, 113, 255, 255, 255, 255, 255, 255}));
  Control({19, 15, 0, 3, 255});
  EXPECT_EQ(status, tTransferState::Delivered);

  Control({16, 0xF5, 1, 72, 255});  // 501 bytes
  EXPECT_THAT(Sent(), ElementsAre(tData{255, 255, 255, 255, 255, 0x14, 0xF0, 0x01}));
}

TEST(Messages, HaveTheirLayout) {
  tWaypoint waypoint;
  waypoint.name = "Buoy";
  const std::pair<tN2kMessage, tData> cases[] = {
      {DepthMessage(10, -1), {255, 0x31, 1, 0, 0, 0xCF, 0xFE, 255}},
      {SpeedMessage(10), {255, 2, 2, 255, 255, 255, 255, 255}},
      {SpeedMessage(5000), {255, 0xFE, 255, 255, 255, 255, 255, 255}},
      {CrossTrackMessage(-0.01, true), {255, 0x70, 0xC4, 0xF8, 255, 255, 255, 255}},
      {WaypointMessage(waypoint), {0, 0,   1,   0,   1,   0, 0, 0, 0, 0, 0x10, 0x27, 6,
                                   1, 'B', 'u', 'o', 'y', 0, 0, 0, 0, 0, 0,    0,    0}},
      {VesselLayoutMessage(0, {5000, 0, 0}), {0xE4, 0x87, 255, 0xFC, 255, 255, 255, 255, 255, 0}},
      {tGpsCommand{.address = 7, .waas = 1}.Message(), {0xE4, 0x87, 7, 255, 0xDF, 255, 255, 255}},
      {tEngineCommand{.to = {1, 7, 2}, .calibrationStep = 1}.Message(),
       {0xE4, 0x87, 1, 7, 2, 255, 127, 255, 255, 255, 255, 0xC7, 255, 255, 127, 127, 127}},
      {tTankCommand{.to = {0, 7, 2}, .fluid = 4, .capacity = 1000}.Message(),
       {0xE4, 0x87, 0, 7, 2, 0xF4, 0xE8, 3, 0, 0, 255, 255, 127, 127}},
  };
  for (const auto& [message, bytes] : cases) EXPECT_EQ(BytesOf(message), bytes) << message.pgn;
  waypoint.name = std::string(300, 'x');
  EXPECT_EQ(WaypointMessage(waypoint).Size(), kFastPacketRoom);
  EXPECT_EQ(NavigationDataMessage({}).Size(), 34U);
  EXPECT_EQ(GnssPositionMessage(0, {}).Size(), 47U);
}

std::string Output(const std::string& command) {
  std::string text;
  FILE* pipe = popen((command + " 2>/dev/null").c_str(), "r");
  for (int c; (c = std::fgetc(pipe)) != EOF;) text += static_cast<char>(c);
  pclose(pipe);
  return text;
}

TEST_F(Stack, TsharkReadsWhatIsSent) {
  if (Output("command -v tshark").empty()) GTEST_SKIP() << "no tshark";
  wire.Inject({kRequestPgn, 6, kUs, kStranger}, {0x00, 0xEE, 0x00});
  us.stack.Send(IsoRequest(kWindPgn, kPeer));
  us.stack.Send(DepthMessage(10, 0));
  us.stack.Send(NavigationDataMessage({}));
  us.stack.SendByTransport(Counting({kGroupFunctionPgn, 6, kPeer}, 20));
  wire.Run(100);

  const std::string file = testing::TempDir() + "bus-" + std::to_string(getpid()) + ".pcap";
  std::ofstream capture(file, std::ios::binary);
  const auto write = [&](const tN2kMessage& bytes) {
    for (const std::uint8_t byte : bytes.Bytes()) capture.put(static_cast<char>(byte));
  };
  constexpr int kSocketCan = 227;
  write(tN2kMessage()
            .Put<std::uint64_t>(0x00040002A1B2C3D4)
            .Unused(8, 0)
            .Put<int>(99)
            .Put<int>(kSocketCan));
  std::string expected;
  for (const tCanFrame& frame : wire.sent) {
    tN2kMessage record = tN2kMessage().Unused(8, 0).Put<int>(16).Put<int>(16);
    write(record.Put<std::uint32_t>(__builtin_bswap32(frame.id | 1U << 31))
              .Put<int>(frame.length)
              .Append(frame.data));
    const tN2kHeader header = tN2kHeader::OfIdentifier(frame.id);
    expected += std::to_string(header.pgn) + "\t" + std::to_string(header.source) + "\t\n";
  }
  capture.close();
  EXPECT_EQ(
      Output("tshark -r " + file +
             " -d can.subdissector,j1939 -T fields -e j1939.pgn -e j1939.src_addr -e _ws.expert"),
      expected);
  std::remove(file.c_str());
}

}  // namespace
