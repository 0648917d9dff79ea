#include <gmock/gmock.h>

#include <deque>

#include "bench/task_bench.h"
#include "kernel/host/net_tools.h"
#include "n2k/eth/bootp.h"
#include "n2k/eth/unit_services.h"

namespace {

using testing::ElementsAre;
using tRole = tUnitServices::tRole;

struct tCableEnd : host::EthernetLine {
  int Receive(std::span<std::uint8_t> room) override {
    if (waiting.empty()) return 0;
    const tByteVector frame = waiting.front();
    waiting.pop_front();
    std::ranges::copy(frame, room.begin());
    return static_cast<int>(frame.size());
  }
  bool Send(tBytes frame) override {
    other->waiting.emplace_back(frame.begin(), frame.end());
    return true;
  }
  tCableEnd* other = nullptr;
  std::deque<tByteVector> waiting;
};

const tIpAddress kFirstIp = EthParseIp("192.168.0.21");

/** Two units on one cable. The first is there already, and goes on while the second waits. */
class Ethernet : public testing::Test {
 protected:
  Ethernet() {
    firstEnd.other = &secondEnd;
    secondEnd.other = &firstEnd;
    first.SetOwnIp(kFirstIp);
    second.SetOwnIp(kFirstIp + 1);
  }
  void Run(int ms) {
    second.Await([] { return false; }, ms);
  }

  tCableEnd firstEnd, secondEnd;
  tIpLayer first{firstEnd, {2, 0, 0, 0, 0, 1}};
  tIpLayer second{secondEnd, {2, 0, 0, 0, 0, 2}, [this](int ms) {
                    bench::Wait(ms);
                    first.Pump();
                  }};
};

TEST_F(Ethernet, AnswersArpAndPing) {
  EXPECT_EQ(second.Resolve(kFirstIp), first.Own().mac);
  EXPECT_FALSE(second.Resolve(kFirstIp + 256));
  second.Ping(first.Own(), 0xCAFE0001);
  const tBytes request = firstEnd.waiting.back();
  EXPECT_EQ(NetChecksum(request.subspan(14, 20)), 0xFFFF);
  EXPECT_EQ(NetChecksum(request.subspan(34)), 0xFFFF);
  EXPECT_EQ(request.size(), 46U);
  Run(100);
  const auto echo = second.TakeEcho();
  EXPECT_EQ(echo.value().value, 0xCAFE0001);
  EXPECT_EQ(echo.value().roundTripMs, 100);
  EXPECT_FALSE(second.TakeEcho());

  second.Ping(first.Own(), 1);
  firstEnd.waiting.back().pop_back();
  Run(100);
  EXPECT_FALSE(second.TakeEcho());
}

TEST_F(Ethernet, TakesTheFirstFreeAddressUnlessAServerGivesOne) {
  EXPECT_EQ(IpText(FindOwnAddress(second).ip), "192.168.0.22");

  tSocket server{"", {.ip = kBroadcastIp}, 67, 68};
  server.onReceive = [&](const tDatagram& request) {
    tByteVector reply(request.data.begin(), request.data.begin() + 240);
    reply[16] = 10, reply[19] = 7;
    Append(reply,
           tByteVector{0, 3, 1, 9, 1, 4, 255, 255, 0, 0, 12, 200});  // the last runs over the end
    reply.resize(300);
    first.Send(server, reply);
  };
  first.Open(server);
  EXPECT_EQ(IpText(FindOwnAddress(second).subnetMask), "255.255.0.0");
  EXPECT_EQ(IpText(second.Own().ip), "10.0.0.7");
}

TEST_F(Ethernet, UnitsFindEachOtherAndNoticeWhenOneGoes) {
  std::optional<tUnitServices> server(std::in_place, first, tRole::Server);
  tUnitServices client(second, tRole::Client);
  client.AskWhoIsThere();
  Run(20000);
  EXPECT_THAT(client.N2kPartners(), ElementsAre(kFirstIp));
  EXPECT_THAT(server->N2kPartners(), ElementsAre(kFirstIp + 1));
  server.reset();
  Run(5200);
  EXPECT_TRUE(client.N2kPartners().empty());
}

TEST_F(Ethernet, AClientThatGetsAPlugOfItsOwnLeavesItsServerForGood) {
  tUnitServices server(first, tRole::Server);
  tUnitServices client(second, tRole::Client);
  client.AskWhoIsThere();
  Run(1000);
  server.CloseN2kClients();
  EXPECT_THAT(server.N2kPartners(), ElementsAre(kFirstIp + 1));
  client.CloseN2kClients();
  client.AskWhoIsThere();
  Run(5200);
  EXPECT_TRUE(client.N2kPartners().empty());
  EXPECT_TRUE(server.N2kPartners().empty());
}

TEST_F(Ethernet, ShowsTheScreenOfItsPartnerAndOfNobodyElse) {
  tUnitServices server(first, tRole::Neither);
  tUnitServices viewer(second, tRole::Neither);
  server.Offer(tUnitServices::kVideoService);
  Run(300);
  tByteVector picture(2 * 100 * 30);
  for (std::size_t i = 0; i < picture.size(); ++i) picture[i] = static_cast<std::uint8_t>(i % 251);
  server.SendScreen(picture, 100);
  Run(100);
  first.SetOwnIp(kFirstIp + 9);
  server.SendScreen(tByteVector(picture.size()), 100);
  Run(100);
  EXPECT_TRUE(std::ranges::equal(Head(viewer.Screen().Pixels(), picture.size()), picture));
}

TEST(RemoteScreen, RefusesWhatLiesOutside) {
  for (const auto& [row, fits] : {std::pair{599U, true}, {600U, false}, {0x80000000U, false}}) {
    tByteVector datagram;
    for (const std::uint32_t number : {800U, 600U, row}) AppendBig(datagram, number, 4);
    datagram.resize(100, 16);
    EXPECT_EQ(tRemoteScreen().Take(datagram), fits);
  }
}

}  // namespace
