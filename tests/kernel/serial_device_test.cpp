// The PC's own serial devices: a pair of pseudo terminals that socat joins, as two plugs of a
// cable.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "bench/task_bench.h"
#include "host/ini_file.h"
#include "kernel/host/serial_ports.h"
#include "kernel/start.h"

namespace {

using namespace std::chrono_literals;

/** Of real time. Only a test that fails waits so long. */
constexpr int kPatienceMs = 10000;

class SerialDevice : public testing::Test {
 protected:
  const std::string folder = testing::TempDir() + "/serial" + std::to_string(getpid());
  const std::string near = folder + "/near", far = folder + "/far";
  std::unique_ptr<host::SerialLine> peer;
  std::string received;

  void SetUp() override {
    if (std::system("command -v socat >/dev/null") != 0) GTEST_SKIP() << "socat is not installed";
    std::filesystem::create_directories(folder);
    JoinCable();
    bench::Wait(5);
    tSerialPorts::SetLineSource([this](int) { return host::OpenSerialLine(near); });
  }
  void TearDown() override {
    tSerialPorts::CloseAll();
    tSerialPorts::SetLineSource(nullptr);
    CutCable();
    std::filesystem::remove_all(folder);
  }
  void JoinCable() {
    Shell("socat pty,rawer,link=" + near + " pty,rawer,link=" + far + " & echo $! >" + folder +
          "/pid");
    for (int i = 0; i < kPatienceMs / 10 && !peer; ++i) {
      std::this_thread::sleep_for(10ms);
      if (std::filesystem::exists(near)) peer = host::OpenSerialLine(far);
    }
    ASSERT_TRUE(peer);
  }
  void CutCable() {
    peer = nullptr;
    Shell("kill $(cat " + folder + "/pid) 2>/dev/null");
    for (const std::string& plug : {near, far}) {
      while (std::filesystem::exists(std::filesystem::symlink_status(plug))) {
        std::this_thread::sleep_for(1ms);
      }
    }
  }
  static void Shell(const std::string& command) {
    ASSERT_GE(std::system(("{ " + command + "; } >/dev/null 2>&1").c_str()), 0);
  }

  bool Open(int baud) {
    return tSerialPorts::Open(0, baud, [this](std::span<const std::uint8_t> bytes) {
      received.append(bytes.begin(), bytes.end());
    });
  }
  /** What the far end reads until as many bytes have come, or none come any more. */
  std::string ReadFar(std::size_t count) {
    std::string text;
    for (int quiet = 0; text.size() < count && quiet < kPatienceMs; ++quiet) {
      bench::Wait(10);
      std::uint8_t buffer[100];
      if (const int got = peer->Read(buffer).value_or(0)) {
        text.append(buffer, buffer + got);
        quiet = 0;
      } else {
        std::this_thread::sleep_for(1ms);
      }
    }
    return text;
  }
  void AwaitNear(std::size_t count) {
    for (int quiet = 0; received.size() < count && quiet < kPatienceMs; ++quiet) {
      bench::Wait(10);
      std::this_thread::sleep_for(1ms);
    }
  }
};

std::span<const std::uint8_t> Bytes(const std::string& text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

TEST_F(SerialDevice, CarriesEveryByteBothWaysAtEveryRate) {
  std::string all;
  for (int i = 0; i < 1024; ++i) all += static_cast<char>(i * 7);
  for (int baud :
       {1200, 2400, 4800, 9600, 19200, 38400, 57600, 115200, 230400, 250000, 460800, 921600}) {
    Open(baud);
    EXPECT_EQ(ReadFar(1), std::string(1, '\0')) << baud;
    ASSERT_TRUE(tSerialPorts::Write(0, Bytes(all)));
    EXPECT_EQ(ReadFar(all.size()), all) << baud;

    received.clear();
    EXPECT_EQ(peer->Write(Bytes(all)), 1024);
    AwaitNear(all.size());
    EXPECT_EQ(received, all) << baud;
    tSerialPorts::Close(0);
  }
}

TEST_F(SerialDevice, LosesNothingToASlowReader) {
  Open(250000);
  std::string sent(1, '\0');
  for (int i = 0; i < 30; ++i) {
    const std::string block(1000, static_cast<char>('A' + i));
    ASSERT_TRUE(tSerialPorts::Write(0, Bytes(block)));
    sent += block;
  }
  bench::Wait(5000);  // nobody reads: the buffers between the two are full
  EXPECT_EQ(ReadFar(sent.size()), sent);
}

TEST_F(SerialDevice, IsFoundAgainWhenItComesBack) {
  Open(38400);
  ReadFar(1);
  CutCable();
  bench::Wait(1000);
  ASSERT_TRUE(tSerialPorts::Write(0, Bytes("after")));
  JoinCable();
  EXPECT_EQ(ReadFar(6), std::string(1, '\0') + "after");
  ASSERT_TRUE(peer->Write(Bytes("fix")));
  AwaitNear(3);
  EXPECT_EQ(received, "fix");
}

TEST_F(SerialDevice, IsFoundWhenItComesLate) {
  SetProgramPath(folder + "/unit");
  ASSERT_TRUE(host::WriteIni(HostFiles().settings, "SERIAL PORTS", "Port0", near));
  tSerialPorts::SetLineSource(nullptr);
  CutCable();
  EXPECT_TRUE(Open(38400));
  bench::Wait(1000);
  JoinCable();
  EXPECT_EQ(ReadFar(1), std::string(1, '\0'));
  ASSERT_TRUE(peer->Write(Bytes("fix")));
  AwaitNear(3);
  EXPECT_EQ(received, "fix");
}

TEST_F(SerialDevice, BelongsToOneAtATimeAndKeepsNoMarkOfIt) {
  auto line = host::OpenSerialLine(near);
  ASSERT_TRUE(line);
  EXPECT_FALSE(host::OpenSerialLine(near));
  line = nullptr;
  // Root gets past the mark that keeps all other users out, so the test has to ask for it.
  const int file = open(near.c_str(), O_RDWR | O_NOCTTY);
  int isExclusive = 1;
  ioctl(file, TIOCGEXCL, &isExclusive);
  close(file);
  EXPECT_EQ(isExclusive, 0);
  EXPECT_TRUE(host::OpenSerialLine(near));
}

TEST_F(SerialDevice, DeliversWhatWasWrittenJustBeforeItClosed) {
  const int held = open(near.c_str(), O_RDWR | O_NOCTTY);  // or socat ends with the first close
  for (int i = 0; i < 20; ++i) host::OpenSerialLine(near)->Write(Bytes("last words"));
  EXPECT_EQ(ReadFar(200).size(), 200u);
  close(held);
}

}  // namespace
