#include <gmock/gmock.h>

#include <cmath>
#include <complex>

#include "core/geo/angle.h"
#include "core/geo/cached_maths.h"
#include "core/geo/fixed_fft.h"
#include "core/geo/integer_maths.h"
#include "core/geo/line_walk.h"
#include "core/geo/random.h"
#include "core/geo/running_average.h"

namespace {

using testing::Each;
using testing::ElementsAreArray;

TEST(CachedMaths, SameAsTheLibraryWhenEntriesPushEachOtherOut) {
  for (int round = 0; round < 2; ++round) {
    for (int i = 0; i < 1000; ++i) {
      const double angle = i * 0.001;
      ASSERT_EQ(CachedSin(angle), std::sin(angle));
      ASSERT_EQ(CachedCos(angle), std::cos(angle));
      ASSERT_EQ(CachedExp(angle), std::exp(angle));
    }
  }
  EXPECT_TRUE(std::isnan(CachedSin(NAN)));
}

TEST(IntegerMaths, WholeDegreesFollowTheRealCosine) {
  for (int32_t degrees = -800; degrees <= 800; ++degrees) {
    ASSERT_NEAR(CosDeg16(degrees), 65536 * std::cos(degrees * kRadiansPerDegree), 0.5001);
    ASSERT_NEAR(SinDeg16(degrees), 65536 * std::sin(degrees * kRadiansPerDegree), 0.5001);
  }
}

TEST(IntegerMaths, DirectionInEighthsOfADegree) {
  struct {
    int32_t y, x, eighths;
  } const cases[] = {{0, 0, 0},   {1, 0, 720},     {-1, 0, -720},        {0, -1, 1440},
                     {1, 1, 360}, {-1, -1, -1080}, {INT32_MIN, 1, -720}, {0, INT32_MIN, 1440}};
  for (auto& c : cases) EXPECT_EQ(Atan2Eighths(c.y, c.x), c.eighths) << c.y << " " << c.x;
  EXPECT_EQ(Atan2Deg(-1, -1), -135);
  for (int32_t angle = -179; angle < 180; ++angle) {
    const double radians = angle * kRadiansPerDegree;
    const auto y = static_cast<int32_t>(1e8 * std::sin(radians));
    const auto x = static_cast<int32_t>(1e8 * std::cos(radians));
    ASSERT_NEAR(Atan2Eighths(y, x), angle * 8, 1.01);
  }
}

TEST(IntegerMaths, LengthsOfShortSidesOnly) {
  EXPECT_EQ(IHypot(3, 4), 5);
  EXPECT_EQ(IHypot(-32768, -32768), 46341);
  EXPECT_EQ(IHypot(40000, 0), INT32_MAX);
}

TEST(RunningAverage, StartsAtTheFirstReadingAndForgetsItAfterARound) {
  tRunningAverage average;
  average.Add(7);
  EXPECT_EQ(average.Average(), 7);
  for (int i = 0; i < 5; ++i) average.Add(0);
  EXPECT_EQ(average.Average(), 3);
  for (int i = 0; i < 5; ++i) average.Add(0);
  EXPECT_EQ(average.Average(), 0);
  average.ResetValue(1.239f);
  EXPECT_EQ(average.Average(), 123);
  EXPECT_FLOAT_EQ(average.AverageValue(), 1.23f);
}

TEST(Random, StartsFromTheWellKnownTableOfItsKind) {
  tRandom random;
  EXPECT_EQ(random.Next(), static_cast<int32_t>(0x5da1f342 + 0x9a319039) >> 1);
  EXPECT_EQ(random.Next(), static_cast<int32_t>(0xde3b81e0 + 0x32d9c024) >> 1);
}

TEST(Random, OneSeedGivesOneSequence) {
  tRandom one, same, different;
  one.Seed(42);
  same.Seed(42);
  different.Seed(43);
  const int32_t first = one.Next();
  EXPECT_EQ(first, same.Next());
  EXPECT_NE(first, different.Next());
}

TEST(FixedFft, AgreesWithTheSumItStandsFor) {
  constexpr int kLog2Size = 6, kSize = 1 << kLog2Size;
  std::vector<int32_t> real(kSize), imaginary(kSize);
  for (int i = 0; i < kSize; ++i) {
    real[i] = (i * 7919) % 2001 - 1000;
    imaginary[i] = (i * 104729) % 2001 - 1000;
  }
  std::vector<std::complex<double>> expected(kSize);
  for (int k = 0; k < kSize; ++k) {
    for (int j = 0; j < kSize; ++j) {
      expected[k] +=
          std::complex<double>(real[j], imaginary[j]) * std::polar(1.0, -kTwoPi * j * k / kSize);
    }
  }
  ASSERT_EQ(FixedFft(real, imaginary, kLog2Size), 0);
  for (int k = 0; k < kSize; ++k) {
    ASSERT_NEAR(real[k], expected[k].real(), 20);
    ASSERT_NEAR(imaginary[k], expected[k].imag(), 20);
  }
  EXPECT_EQ(FixedFft(real, imaginary, 19), -1);
}

TEST(HannWindow, RisesFromTheEndsToTheMiddle) {
  std::vector<int32_t> values(8, 4096);
  HannWindow(values);
  EXPECT_THAT(values, ElementsAreArray({0, 600, 2048, 3496, 3496, 2048, 600, 0}));
}

using tPixels = std::vector<std::pair<int32_t, int32_t>>;

tPixels Line(int32_t x0, int32_t y0, int32_t x1, int32_t y1) {
  tPixels pixels;
  BresenhamLine(x0, y0, x1, y1, [&](int32_t x, int32_t y) { pixels.emplace_back(x, y); });
  return pixels;
}

TEST(LineWalk, ALineAndItsReverseCoverTheSamePixels) {
  EXPECT_EQ(Line(3, 4, 3, 4), (tPixels{{3, 4}}));
  EXPECT_EQ(Line(0, 0, 4, 2), (tPixels{{0, 0}, {1, 1}, {2, 1}, {3, 2}, {4, 2}}));
  for (int32_t x = -9; x <= 9; ++x) {
    for (int32_t y = -9; y <= 9; ++y) {
      tPixels back = Line(x, y, 0, 0);
      std::reverse(back.begin(), back.end());
      ASSERT_EQ(Line(0, 0, x, y), back) << x << " " << y;
    }
  }
}

TEST(LineWalk, TheEdgesOfAThickLineStayApart) {
  struct {
    int32_t x1, y1, x2, y2;
    size_t steps;
  } const cases[] = {{20, 6, 0, 5, 21}, {20, 6, 2, 5, 23}, {6, -20, 5, 0, 21}, {9, 9, 4, 0, 10}};
  for (auto& c : cases) {
    std::vector<int32_t> widths;
    const bool flat = std::abs(c.x1) > std::abs(c.y1);
    BresenhamSpan(0, 0, c.x1, c.y1, c.x2, c.y2, [&](int32_t x, int32_t y, int32_t other) {
      widths.push_back(other - (flat ? y : x));
    });
    EXPECT_EQ(widths.size(), c.steps);
    EXPECT_THAT(widths, Each(testing::AllOf(testing::Ge(4), testing::Le(5))));
  }
}

}  // namespace
