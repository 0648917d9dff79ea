#include <deque>

#include "dialogs/service/workshop.h"
#include "n2k/eth/ip_layer.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/window_names.h"

namespace {

using bench::Press;
using testing::HasSubstr;

/** The PC on the factory's bench: it says who it is, and answers pings. */
class tBenchPc : public host::EthernetLine {
 public:
  bool garbles = false;
  bool isDeaf = false;

  int Receive(std::span<std::uint8_t> room) override {
    if (answers.empty()) return 0;
    const tByteVector frame = std::move(answers.front());
    answers.pop_front();
    std::ranges::copy(frame, room.begin());
    return static_cast<int>(frame.size());
  }

  bool Send(tBytes frame) override {
    if (const auto arp = tArpPacket::Read(frame); arp && arp->target.ip == self.ip) {
      answers.push_back(tArpPacket{true, self, arp->sender}.Frame());
    }
    const auto ping = tIpPacket::Read(frame);
    if (ping && ping->to.mac == self.mac && ping->from.ip != kNoIp && !isDeaf) {
      tByteVector echo(4);
      Append(echo, ping->payload.subspan(4));
      if (garbles) echo.back() ^= 1;
      SetChecksum(echo, 2);
      answers.push_back(tIpPacket{self, ping->from, tIpPacket::Icmp, 0, echo}.Frame());
    }
    return true;
  }

 private:
  const tEthHost self{{2, 0, 0, 0, 0, 1}, EthParseIp("192.168.0.100")};
  std::deque<tByteVector> answers;
};

class Factory : public tWorkshop {
 protected:
  static void Open(const tWindowKey& test) {
    bench::Run([&] { Shell().OpenWindow(test); });
    bench::Wait(500);
  }
};

TEST_F(Factory, PassesEthernetOnlyWhenItsOwnPingComesBack) {
  auto line = std::make_unique<tBenchPc>();
  tBenchPc& pc = *line;
  EthPlugIn(std::move(line));
  Open(kEthernetTestDialog);
  Press("ENT");
  bench::Wait(10000);  // it looks for an address first
  EXPECT_THAT(Screen(), HasSubstr("Test Status Passed"));
  pc.garbles = true;
  Press("MENU");
  bench::Wait(1000);
  EXPECT_THAT(Screen(), HasSubstr("!="));
  pc.isDeaf = true;
  Press("MENU");
  bench::Wait(5000);
  EXPECT_THAT(Screen(), HasSubstr("Test Status Failed"));
}

TEST_F(Factory, PassesASerialPortWithALoopbackPlug) {
  Open(kSerialPortTestDialog);
  EXPECT_THAT(Screen(), HasSubstr("Port 1 Failed"));
  Cable().TakeReceived();
  Press("MENU");
  Cable().Send(Cable().TakeReceived());
  bench::Wait(500);
  EXPECT_THAT(Screen(), HasSubstr("Port 1 Passed"));
}

}  // namespace
