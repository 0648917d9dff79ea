#include "host/ini_file.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

namespace {

class IniFile : public testing::Test {
 protected:
  void SetUp() override {
    file = testing::TempDir() + "/unit.ini";
    std::filesystem::remove(file);
  }
  std::string Text() const {
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
  }
  std::string file;
};

TEST_F(IniFile, ReadsWhatPeopleWrite) {
  std::ofstream(file)
      << "X=1\n[Serial Ports]\r\nPort0 = /dev/ttyUSB0 \r\n; X=2\n"
         "[WINDOW POSITION]\nx=-40\nY=12a\n[serial ports]\nPort0=none\nPort1=/dev/ttyUSB1\n";
  EXPECT_EQ(host::ReadIni(file, "SERIAL PORTS", "port0"), "/dev/ttyUSB0");
  EXPECT_EQ(host::ReadIni(file, "SERIAL PORTS", "port1"), "/dev/ttyUSB1");
  EXPECT_EQ(host::ReadIniNumber(file, "WINDOW POSITION", "X"), -40);
  EXPECT_EQ(host::ReadIniNumber(file, "WINDOW POSITION", "Y"), std::nullopt);
  EXPECT_EQ(host::ReadIni(file, "SERIAL PORTS", "X"), std::nullopt);
}

TEST_F(IniFile, WritesOneValueAndKeepsTheRest) {
  EXPECT_TRUE(host::WriteIni(file, "A", "x", "1"));
  EXPECT_TRUE(host::WriteIni(file, "B", "x", "2"));
  EXPECT_TRUE(host::WriteIni(file, "A", "y", "3"));
  EXPECT_TRUE(host::WriteIni(file, "a", "X", "4"));
  EXPECT_EQ(Text(), "[A]\nX=4\ny=3\n[B]\nx=2\n");
  EXPECT_FALSE(host::WriteIni("/no/such/folder/unit.ini", "A", "x", "1"));
}

TEST_F(IniFile, WritesNothingOverWhatItCannotRead) {
  std::filesystem::create_symlink("/proc/self/mem", file);
  EXPECT_FALSE(host::WriteIni(file, "A", "x", "1"));
  EXPECT_TRUE(std::filesystem::is_symlink(file));
}

}  // namespace
