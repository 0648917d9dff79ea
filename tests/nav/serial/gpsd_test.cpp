// What the unit sends, read by somebody who knows it well: the PC's own GPS daemon at the other end
// of a cable.

#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "nav/nmea0183/output.h"
#include "nav/serial/serial_bench.h"
#include "nav/serial/serial_server.h"

namespace {

using namespace std::chrono_literals;

class Gpsd : public tSerialBench {
 protected:
  const std::string folder = testing::TempDir() + "/gpsd" + std::to_string(getpid());
  const std::string port = std::to_string(20000 + getpid() % 10000);

  void SetUp() override {
    tSerialBench::SetUp();
    if (Shell("command -v socat && command -v /usr/sbin/gpsd && command -v gpspipe") != 0)
      GTEST_SKIP() << "gpsd is not installed";
    std::filesystem::create_directories(folder);
    Start("socat pty,rawer,link=" + folder + "/unit pty,rawer,mode=666,link=" + folder + "/pc");
    while (!std::filesystem::exists(folder + "/pc")) std::this_thread::sleep_for(1ms);
    tSerialPorts::SetLineSource([this](int) { return host::OpenSerialLine(folder + "/unit"); });
  }
  void TearDown() override {
    Shell("kill $(cat " + folder + "/pids)");
    std::error_code gone;  // socat takes its links away at the same time
    std::filesystem::remove_all(folder, gone);
    tSerialBench::TearDown();
  }
  static int Shell(const std::string& command) {
    return std::system(("{ " + command + "; } >/dev/null 2>&1").c_str());
  }
  /** Until the test's end. What it says goes into a file of its name. */
  void Start(const std::string& command) const {
    const std::string name = command.substr(0, command.find(' '));
    const std::string line = "PATH=$PATH:/usr/sbin " + command + " >" + folder + "/" + name +
                             ".log 2>&1 & echo $! >>" + folder + "/pids";
    ASSERT_EQ(std::system(line.c_str()), 0);
  }
  std::string Log(const std::string& name) const {
    std::stringstream text;
    text << std::ifstream(folder + "/" + name + ".log").rdbuf();
    return text.str();
  }
};

/** The number behind its name. */
double Value(const std::string& report, const std::string& name) {
  const auto at = report.find("\"" + name + "\":");
  return at == report.npos ? -1 : std::stod(report.substr(at + name.size() + 3));
}

/** A boat that is somewhere else each second. */
tNmeaOutput NewsOf(std::int32_t utc) {
  tNmeaOutput news;
  news.utc = tDateTime(utc);
  tGpsFix& fix = news.nav.fix;
  fix.utc = utc;
  fix.valid = fix.is3D = true;
  fix.SetPosition(tLatLon::Degrees(-33.85 - news.utc.second * 0.001, 151.21529));
  fix.speedKnots = 12.3;
  fix.course = 254.7 * kRadiansPerDegree;
  fix.altitudeFt = 100;
  news.nav.legActive = true;
  news.nav.distance = 3;
  news.satellites.count = 5;
  news.satellites.dilution = {2, 2, 1, 1.5F, 1};
  for (std::int16_t i = 0; i < 5; ++i) {
    const auto place = static_cast<std::size_t>(i);
    const auto prn = static_cast<std::int16_t>(i + 2);
    news.satellites.satellites[place] = {prn, 0.5 * i, 1};
    news.satellites.channels[place] = {true, true, false, prn, 40};
  }
  return news;
}

TEST_F(Gpsd, ReadsWhatTheUnitSends) {
  bench::Run([] {
    tSerialPortSettings ports;
    ports.port2.nmeaOut = true;
    ports.port2.baudIndex = 5;
    kSerialPortSettings.Save(ports);
  });
  Start("gpsd -N -n -D 1 -S " + port + " " + folder + "/pc");
  const std::string listen = "gpspipe -w localhost:" + port;
  for (int i = 0; i < 1000 && Shell(listen + " -n 3") != 0; ++i) std::this_thread::sleep_for(20ms);
  Start(listen);
  while (Log("gpspipe").find("WATCH") == std::string::npos) std::this_thread::sleep_for(1ms);

  const auto since2000 = std::chrono::system_clock::now().time_since_epoch() / 1s - 946684800;
  for (std::int32_t second = 0; second < 10; ++second) {
    const auto news = NewsOf(static_cast<std::int32_t>(since2000) + second);
    // gpsd 3.25 takes RMB for the end of a second, and would report before RMC has come.
    for (const auto& sentence : BuildSentences(~kSendRmb, news)) {
      SerialServer().SendNmeaSentence(sentence);
    }
    const std::size_t heard = Log("gpspipe").size();
    bench::Wait(1000);
    for (int i = 0; i < 5000 && Log("gpspipe").size() == heard; ++i)
      std::this_thread::sleep_for(1ms);
    std::this_thread::sleep_for(50ms);
  }

  int fixes = 0;
  std::istringstream reports(Log("gpspipe"));
  for (std::string report; std::getline(reports, report);) {
    const auto time = report.find("\"time\":\"");
    const bool isWhole = report.find('}') != report.npos;
    if (report.find("\"track\"") == report.npos || time == report.npos || !isWhole) continue;
    ++fixes;
    const double second = std::stod(report.substr(time + 25));
    EXPECT_NEAR(Value(report, "lat"), -33.85 - second * 0.001, 1e-6) << report;
    EXPECT_NEAR(Value(report, "lon"), 151.21529, 1e-6);
    EXPECT_NEAR(Value(report, "speed"), 12.3 * 1852 / 3600, 0.001);
    EXPECT_NEAR(Value(report, "track"), 254.7, 0.001);
  }
  EXPECT_GE(fixes, 8);
  EXPECT_THAT(Log("gpspipe"), testing::HasSubstr("\"nSat\":5,\"uSat\":5"));

  std::istringstream complaints(Log("gpsd"));
  for (std::string line; std::getline(complaints, line);) {
    const bool isOurs = line.find("NMEA") != line.npos || line.find("checksum") != line.npos;
    // The first GLL comes before any date.
    EXPECT_TRUE(!isOurs || line.find("GLL time until after") != line.npos) << line;
  }
}

}  // namespace
