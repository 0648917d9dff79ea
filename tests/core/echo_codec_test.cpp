#include "core/echo_codec.h"

#include <gmock/gmock.h>

#include <cmath>
#include <numeric>

#include "core/memory_stream.h"

namespace {

using testing::ElementsAre;

/** A sea bed under quiet water, as a ping shows it. */
std::vector<std::int32_t> Ping(int count) {
  std::vector<std::int32_t> values(count);
  for (int i = 0; i < count; ++i) {
    const double bed = std::exp(-std::pow((i % 1024 - 600) / 40.0, 2));
    values[i] = static_cast<int>(220 * bed + 18 + 6 * std::sin(i * 0.1)) * 256;
  }
  return values;
}

double MeanError(const std::vector<std::int32_t>& values, const tByteArray& echoes) {
  double sum = 0;
  for (std::size_t i = 0; i < echoes.size(); ++i) sum += std::abs(values[i] / 256 - echoes[i]);
  return sum / static_cast<double>(echoes.size());
}

TEST(EchoCodec, KeepsThePictureInAFractionOfTheBytes) {
  struct {
    int count, budget;
    double error;
  } const cases[] = {{1024, 1028, 3}, {1024, 300, 3}, {1024, 150, 4}, {2048, 400, 4}};
  for (auto& c : cases) {
    const auto values = Ping(c.count);
    tMemoryStream stream;
    CompressEcho(values, c.budget, stream);
    EXPECT_EQ(static_cast<int>(stream.Bytes().size()), c.budget);
    const tByteArray echoes = DecompressEcho(stream, c.budget, c.count);
    ASSERT_EQ(static_cast<int>(echoes.size()), c.count);
    EXPECT_LT(MeanError(values, echoes), c.error) << c.count << " in " << c.budget;
  }
}

TEST(EchoCodec, FaintEchoesAreSilence) {
  for (int echo : {4, 7, 10}) {
    const std::vector<std::int32_t> values(1024, echo * 256);
    tMemoryStream stream;
    CompressEcho(values, 1028, stream);
    EXPECT_EQ(DecompressEcho(stream, 1028, 1024)[500] > 0, echo > 8) << echo;
  }
}

/** A coefficient just above the largest code must not turn into a run of zeros, which would shift
 *  all that follows. */
TEST(EchoCodec, CodesStayCoefficients) {
  std::vector<std::int32_t> values(1024, 0);
  for (int peak : {100, 126, 1000, 4095}) {
    values[1] = peak;
    tMemoryStream stream;
    CompressEcho(values, 1028, stream);
    for (int i = 4; i < 1028; ++i) ASSERT_LT(stream.Bytes()[i], 0x80) << peak;
  }
}

TEST(EchoCodec, ZerosAreCounted) {
  const std::vector<std::int32_t> silence(1024, 0);
  tMemoryStream stream;
  CompressEcho(silence, 4 + 9, stream);
  EXPECT_THAT(std::vector(stream.Bytes().begin(), stream.Bytes().end()),
              ElementsAre(1, 0, 0, 0, 64, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFE));
}

TEST(EchoCodec, ResamplesToTheNearestByte) {
  const tByteArray four = {1, 2, 3, 4};
  const auto resampled = [&](int count) {
    std::vector<std::int32_t> values(count);
    ResampleEcho(four, values);
    for (auto& v : values) v /= 256;
    return values;
  };
  EXPECT_THAT(resampled(8), ElementsAre(1, 1, 2, 2, 3, 3, 4, 4));
  EXPECT_THAT(resampled(6), ElementsAre(1, 2, 2, 3, 4, 4));
  EXPECT_THAT(resampled(2), ElementsAre(1, 3));
}

TEST(EchoCodec, SizesThatNoLogHasGiveNothing) {
  tMemoryStream stream;
  for (auto [budget, count] :
       {std::pair{3, 1024}, {-1, 1024}, {INT32_MAX, 1024}, {100, 0}, {100, -5}, {100, INT32_MAX}}) {
    EXPECT_TRUE(DecompressEcho(stream, budget, count).empty());
  }
}

}  // namespace
