#include "kernel/host/ethernet_port.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "host/ini_file.h"
#include "kernel/host/net_tools.h"
#include "kernel/start.h"

namespace {

TEST(NetChecksum, FoldsItsCarries) {
  struct {
    std::vector<std::uint8_t> data;
    std::uint16_t sum;
  } const cases[] = {
      {{0xFF, 0xFF, 0x01, 0x00}, 0x0001}, {{0x01, 0x02, 0x03}, 0x0204}, {{}, 0x0000}};
  for (auto& c : cases) EXPECT_EQ(NetChecksum(c.data), c.sum);
}

std::string TextOf(const std::string& file) {
  std::ostringstream text;
  text << std::ifstream(file).rdbuf();
  return text.str();
}

// A frame goes out on the PC's loopback interface, and another program reads it there.
TEST(EthernetPort, PutsFramesOnTheWire) {
  if (geteuid() != 0 || std::system("command -v tcpdump >/dev/null") != 0) {
    GTEST_SKIP() << "needs tcpdump and the right to capture";
  }
  const std::string folder = testing::TempDir() + "/ethernet" + std::to_string(getpid());
  std::filesystem::create_directories(folder);
  SetProgramPath(folder + "/unit");
  const std::string heard = folder + "/heard";
  EXPECT_EQ(EthReceive().size(), 0u);
  EXPECT_TRUE(EthSend({}));

  ASSERT_TRUE(host::WriteIni(HostFiles().settings, "ETHERNET", "Interface", "lo"));
  const tMacAddress mac = EthGetMac();
  // An experimental frame type, so that nobody on the PC answers.
  std::vector<std::uint8_t> frame(42, 0xA5);
  std::copy(mac.begin(), mac.end(), frame.begin() + 6);
  frame[12] = 0x88;
  frame[13] = 0xB5;

  const std::string listen = "timeout 10 tcpdump -i lo -c 1 -xx ether proto 0x88b5 >" + heard +
                             " 2>" + folder + "/ready &";
  ASSERT_EQ(std::system(listen.c_str()), 0);
  for (int i = 0; i < 500 && TextOf(folder + "/ready").find("listening") == std::string::npos;
       ++i) {
    usleep(10000);
  }
  EXPECT_TRUE(EthSend(frame));

  std::string seen;
  for (int i = 0; i < 500 && seen.find("0x0030") == seen.npos; ++i, usleep(10000)) {
    seen = TextOf(heard);
  }
  EXPECT_THAT(seen, testing::HasSubstr("length 64"));
  EXPECT_THAT(seen, testing::HasSubstr("0x0020:  a5a5 a5a5 a5a5 a5a5 a5a5 0000 0000 0000"));

  std::span<const std::uint8_t> received;
  for (int i = 0; i < 500 && received.size() != 64; ++i, usleep(1000)) received = EthReceive();
  EXPECT_EQ(received.size(), 64u);
  std::filesystem::remove_all(folder);
}

}  // namespace
