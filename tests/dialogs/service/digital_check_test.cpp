#include "dialogs/service/factory/digital_check.h"

#include <gtest/gtest.h>

namespace {

TEST(DigitalCheck, NamesWhatIsOutOfItsLimits) {
  const struct {
    tDigitalCheck check;
    tBenchReadings readings;
    const char* complaint;
  } cases[] = {
      {{}, {49, 60, 99, 10, 1350}, ""},
      {{.isSecondRound = true}, {51, 0, 10, 99, 1350}, ""},
      {{.hasTwoPlugs = false}, {50, 60, 99, 0, 1350}, ""},
      {{.isCalibrated = true},
       {50, 61, 70, 0, 1285},
       "Speed out of spec\nVoltage out of spec\n\n500 Depth\n610 Speed\n129 Voltage\n700 Temp"},
      {{},
       {48.9, 60, 10, 99, 1350},
       "Temp 1 & 2 out of spec\nDepth out of spec\n\n489 Depth\n600 Speed\n135 Voltage\n"
       "100 Temp1\n990 Temp2"},
  };
  for (const auto& c : cases) EXPECT_EQ(c.check.Complaint(c.readings), tString(c.complaint));
}

}  // namespace
