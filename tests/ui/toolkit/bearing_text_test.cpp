#include "ui/toolkit/bearing_text.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

TEST(BearingText, StaysOnTheCircle) {
  const struct {
    double degrees;
    bool threeDigits;
    const char* shown;
  } cases[] = {{235.4, false, "235°"}, {359.6, false, "0°"}, {-0.4, false, "0°"},
               {-90, false, "270°"},   {7, true, "007°"},    {359.6, true, "360°"},
               {0, true, "360°"},      {725, true, "005°"},  {NAN, false, "0°"}};
  for (const auto& c : cases) {
    EXPECT_EQ(FormatBearing(c.degrees * std::numbers::pi / 180, c.threeDigits), c.shown);
  }
  EXPECT_EQ(FormatBearing(std::numbers::pi, false, "mag"), "180° mag");
}
