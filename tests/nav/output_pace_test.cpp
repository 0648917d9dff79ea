#include "nav/nmea0183/output_pace.h"

#include <gtest/gtest.h>

namespace {

TEST(OutputPace, TheSlowestPortWithOutputDecides) {
  struct {
    tSerialPortUse port1, port2;
    int roundsInAMinute;
  } const cases[] = {
      {{.baudIndex = 0, .nmeaOut = true}, {.baudIndex = 3, .nmeaOut = true}, 7},
      {{.baudIndex = 0}, {.baudIndex = 3, .nmeaOut = true}, 60},
      {{.baudIndex = 1, .nmeaOut = true}, {.baudIndex = 0}, 15},
      {{.baudIndex = 10, .nmeaOut = true}, {.baudIndex = 2, .nmeaOut = true}, 30},
      {{.baudIndex = 2}, {.baudIndex = 3}, 0},
  };
  for (const auto& c : cases) {
    tSerialPortSettings ports;
    ports.port1 = c.port1;
    ports.port2 = c.port2;
    tOutputPace pace;
    int rounds = 0;
    for (int second = 0; second < 60; ++second) rounds += pace.IsDue(ports);
    EXPECT_EQ(rounds, c.roundsInAMinute) << c.port1.baudIndex << ' ' << c.port2.baudIndex;
  }
}

}  // namespace
