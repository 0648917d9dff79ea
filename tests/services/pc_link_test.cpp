#include "services/pclink/pc_link.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <thread>

#include "bench/serial_cable.h"
#include "bench/task_bench.h"
#include "core/checksum.h"
#include "kernel/host/serial_ports.h"
#include "services/pclink/serial_number_line.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/unit_steps.h"
#include "userdata/data_storage_proxy.h"

namespace {

using namespace std::literals;

std::string Text(const tByteArray& bytes) { return {bytes.begin(), bytes.end()}; }
std::string Frame(std::uint8_t command, const std::string& payload, std::uint8_t kind = 0,
                  std::uint8_t product = 0) {
  return Text(MakePcFrame(command, std::vector<std::uint8_t>(payload.begin(), payload.end()), kind,
                          product));
}

/** A PC's end of a cable whose other plug is a device of this machine. */
class tPc {
 public:
  tPc() : master(posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK)) {
    if (master < 0 || grantpt(master) != 0 || unlockpt(master) != 0) std::abort();
    tSerialPorts::SetLineSource(
        [device = std::string(ptsname(master))](int) { return host::OpenSerialLine(device); });
  }
  ~tPc() {
    PcLink().Close();
    tSerialPorts::SetLineSource(nullptr);
    close(master);
  }

  void Say(std::string_view bytes) {
    for (int quiet = 0; !bytes.empty() && quiet < 500; ++quiet) {
      const ssize_t sent = write(master, bytes.data(), bytes.size());
      if (sent > 0) bytes.remove_prefix(static_cast<std::size_t>(sent));
      Pass();
    }
  }
  /** What the unit says until it has been quiet for a while. */
  std::string Hear() {
    std::string heard;
    for (int quiet = 0; quiet < 30; ++quiet) {
      Pass();
      char buffer[4096];
      const ssize_t got = read(master, buffer, sizeof buffer);
      if (got <= 0) continue;
      heard.append(buffer, static_cast<std::size_t>(got));
      quiet = 0;
    }
    return heard;
  }

 private:
  static void Pass() {
    bench::Wait(10);
    std::this_thread::sleep_for(1ms);
  }
  const int master;
};

constexpr auto kPing = "\xAA\x55\x04\x00\x00\x00\xBA\xBE\x77"sv;
constexpr auto kPingAnswer = "\xAA\x55\x04\x00\x00\x01\xBA\xBE\xDC\x01\xC0\xC1"sv;
constexpr auto kGetUserData = "\xAA\x55\x07\x00\x00\x00\x00\x00\xE6"sv;

TEST(PcLink, ASessionWithAPc) {
  const tDataStorageProxy store;
  store->DeleteAllWaypoints();
  tWaypoint harbour;
  harbour.name = "HARBOUR";
  int id = 0;
  ASSERT_EQ(store->AddWaypoint(harbour, id), kStored);

  ChooseTestMode({"LCDTEST"});
  kTestsSetting.Save({true});
  tPc pc;
  PcLink().Open(1);
  pc.Hear();  // ports say a zero when they open
  const auto ask = [&](std::string_view question) {
    pc.Say(question);
    return pc.Hear();
  };

  // Who is there?
  EXPECT_EQ(ask(kPing), kPingAnswer);
  EXPECT_EQ(ask("$PVMXSNUM,12\r"), "$PVMXSNUM,0*0A\r\n");
  EXPECT_EQ(ask("$PVMXSNUM,13,12345\r"), "$PVMXSNUM,12345*0B\r\n");
  EXPECT_EQ(ask("$PVMXSNUM,12\r"), "$PVMXSNUM,12345*0B\r\n");

  // The user's data goes to the PC...
  const std::string answer = ask(kGetUserData);
  ASSERT_GT(answer.size(), 11u);
  const std::string file = answer.substr(9, answer.size() - 11);
  EXPECT_EQ(answer, Frame(7, file));

  // ...and comes back, at first damaged, then only half of it, then whole.
  store->DeleteAllWaypoints();
  std::string frame = Frame(8, file);
  std::string broken = frame;
  broken[20] ^= 1;
  EXPECT_EQ(ask(broken), "");
  EXPECT_EQ(store->GetWaypointCount(), 0);
  EXPECT_EQ(ask(frame.substr(0, 30)), "");
  EXPECT_EQ(ask(kPing), "") << "taken for a part of the data";
  bench::Wait(16000);
  pc.Hear();  // zeros about the change back to the usual rate
  EXPECT_EQ(ask(kPing), kPingAnswer) << "the silence has ended it";
  EXPECT_EQ(ask(frame), "");
  ASSERT_EQ(store->GetWaypointCount(), 1);
  EXPECT_EQ(store->GetWaypoint(store->GetWaypointAt(0))->name, harbour.name);
  EXPECT_TRUE(PcLink().Progress().succeeded);
  EXPECT_EQ(TestMode(), tTestMode::None) << "the unit is its user's again";
  EXPECT_FALSE(kTestsSetting.Load().on);
  EXPECT_EQ(store->GetCurrentMode(), 3);
}

class PcLinkOnCable : public testing::Test {
 protected:
  void SetUp() override {
    bench::Wait(5);
    tSerialPorts::SetLineSource([this](int) { return cable.Plug(); });
    RunUnitSteps(tUnitMoment::DisplayTest);
    ASSERT_TRUE(PcLink().HasPort(1));
  }
  void TearDown() override {
    PcLink().Close();
    tSerialPorts::SetLineSource(nullptr);
  }
  void Say(const std::string& bytes, int ms = 200) {
    cable.Send(bytes);
    bench::Wait(ms);
  }
  /** Says that blocks come. */
  static std::string Header(std::uint8_t command, int rateIndex, int blocks, std::uint8_t product) {
    std::string header{'\xAA',
                       '\x55',
                       static_cast<char>(command),
                       static_cast<char>(rateIndex),
                       static_cast<char>(blocks >> 8),
                       static_cast<char>(blocks),
                       2,
                       static_cast<char>(product)};
    return header + static_cast<char>(Crc8(
                        {reinterpret_cast<const std::uint8_t*>(header.data()), header.size()}));
  }
  static std::string Block(int number) {
    std::string bytes{static_cast<char>(number >> 8), static_cast<char>(number)};
    for (int i = 0; i < 1024; ++i) bytes += static_cast<char>(i * 7 + 100 * number);
    const std::uint16_t sum =
        Crc16({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()});
    return bytes + static_cast<char>(sum >> 8) + static_cast<char>(sum);
  }

  tSerialCable cable;
};

TEST_F(PcLinkOnCable, BlocksArriveInSpiteOfDamage) {
  Say(Header(9, 5, 3, 122));
  EXPECT_EQ(cable.Rates().back(), 230400);
  cable.TakeReceived();

  std::string second = Block(1);
  Say(Block(0) + second.substr(0, 500) + second.substr(510));
  EXPECT_EQ(PcLink().Progress().blocksReceived, 1);
  EXPECT_EQ(cable.TakeReceived(), "");
  bench::Wait(2000);
  EXPECT_EQ(cable.TakeReceived(), Frame(9, "\0\1"s)) << "it asks for the block that is missing";
  Say(Block(1) + Block(2));
  const auto progress = PcLink().Progress();
  EXPECT_EQ(progress.blocksReceived, 3);
  EXPECT_TRUE(progress.succeeded);
  EXPECT_EQ(cable.Rates().back(), 115200);
  cable.TakeReceived();
  Say(std::string(kPing));
  EXPECT_EQ(cable.TakeReceived(), kPingAnswer);
}

TEST_F(PcLinkOnCable, ThePcChoosesTheRate) {
  Say(Header(5, 0, 3, 0) + "\x00\xE1\x00\x50\x48"s);
  EXPECT_EQ(cable.Rates().back(), 57600);
}

TEST_F(PcLinkOnCable, WhatMakesNoSenseIsLeftAlone) {
  const std::string rateOfZero("\0\0\0\0\0", 5), absurdRate("\xFF\xFF\xFF\x80\x31", 5);
  struct {
    const char* what;
    std::string bytes;
  } const cases[] = {
      {"a rate beyond the table", Header(9, 6, 3, 122)},
      {"no blocks at all", Header(9, 5, 0, 122)},
      {"software of another product", Header(9, 5, 3, 121)},
      {"a rate of 0", Header(5, 0, 3, 0) + rateOfZero},
      {"an absurd rate", Header(5, 0, 3, 0) + absurdRate},
      {"an empty image", Header(2, 0, 0, 122)},
  };
  const auto rates = cable.Rates();
  for (const auto& c : cases) {
    Say(c.bytes);
    cable.TakeReceived();
    Say(std::string(kPing));
    EXPECT_EQ(cable.TakeReceived(), kPingAnswer) << c.what;
    EXPECT_EQ(cable.Rates(), rates) << c.what;
  }
}

TEST(PcLink, SerialNumberLinesMayBeAnything) {
  struct {
    const char* line;
    const char* answer;
  } const cases[] = {
      {",12", "$PVMXSNUM,7*0D\r\n"},
      {",12 and more", "$PVMXSNUM,7*0D\r\n"},
      {",13", ""},
      {",13,", ""},
      {",13,x", ""},
      {",13,99999999999999999999", ""},
      {"", ""},
      {",13,8x", "$PVMXSNUM,8*02\r\n"},
  };
  for (const auto& c : cases) {
    std::uint64_t number = 7;
    EXPECT_EQ(AnswerSerialNumberLine(c.line, number), c.answer) << c.line;
  }
}

TEST(BlockStream, KeepsWithinItsRoom) {
  tBlockStream stream(2);
  const std::vector<std::uint8_t> chunk(1000);
  for (int i = 0; i < 100; ++i) stream.Append(chunk);
  EXPECT_EQ(stream.Buffered(), 65000);
}

}  // namespace
