#include "core/echo_codec.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>
#include <vector>

namespace {

constexpr int kScaleBytes = 4;
constexpr int kLargestRecord = 65536;  // bytes and echoes; the log's are far smaller

// A code is a coefficient in units of the scale, or a run of zeros.
constexpr int kZeroCode = 64;
constexpr int kLargestStep = 63;
constexpr int kRunCode = 0x80;
constexpr int kLongestRun = 128;

constexpr int kFaintestEcho = 8;  // what is weaker is as likely a trace of the packing

constexpr int RunBytes(int zeros) { return (zeros + kLongestRun - 1) / kLongestRun; }

constexpr std::int64_t kTaps[4] = {124, 214, 57, -32};  // in 256ths

std::int32_t Sum(std::int64_t a, std::int64_t b, std::int64_t c, std::int64_t d) {
  return static_cast<std::int32_t>((a + b + c + d) >> 8);
}

/** One level: smooth half first, detail half second. */
void Step(std::span<std::int32_t> a, tWavelet direction) {
  const auto [h0, h1, h2, h3] = kTaps;
  const std::size_t n = a.size();
  const std::size_t half = n / 2;
  std::vector<std::int32_t> w(n);
  for (std::size_t i = 0; i < half; ++i) {
    if (direction == tWavelet::Forward) {
      const std::size_t j = 2 * i;
      const std::size_t k = (j + 2) % n;
      w[i] = Sum(h0 * a[j], h1 * a[j + 1], h2 * a[k], h3 * a[k + 1]);
      w[i + half] = Sum(h3 * a[j], -h2 * a[j + 1], h1 * a[k], -h0 * a[k + 1]);
    } else {
      const std::size_t before = (i + half - 1) % half;
      w[2 * i] = Sum(h2 * a[before], h1 * a[before + half], h0 * a[i], h3 * a[i + half]);
      w[2 * i + 1] = Sum(h3 * a[before], -h0 * a[before + half], h1 * a[i], -h2 * a[i + half]);
    }
  }
  std::ranges::copy(w, a.begin());
}

void TransformBlocks(std::vector<std::int32_t>& values, tWavelet direction) {
  for (std::size_t i = 0; i < values.size(); i += kEchoBlock) {
    WaveletTransform(std::span(values).subspan(i, kEchoBlock), direction);
  }
}

std::size_t WholeBlocks(std::size_t count) {
  return (count + kEchoBlock - 1) / kEchoBlock * kEchoBlock;
}

/** How many zeros follow each coefficient that is kept, when the smallest are given up until all
 *  fits into the budget. The first one always stays. */
std::vector<int> ZerosAfter(const std::vector<std::int32_t>& values, int budget) {
  const int count = static_cast<int>(values.size());
  std::vector<int> bySize(count);
  std::iota(bySize.begin(), bySize.end(), 0);
  std::ranges::stable_sort(bySize, {}, [&](int i) { return std::abs(values[i]); });

  std::vector<int> zeros(count, 0);
  std::vector<int> before(count), after(count);  // the neighbours that are still kept
  std::iota(before.begin(), before.end(), -1);
  std::iota(after.begin(), after.end(), 1);
  int bytes = count;
  for (int i : bySize) {
    if (bytes <= budget) break;
    if (i == 0) continue;
    int& run = zeros[before[i]];
    const int joined = run + 1 + zeros[i];
    bytes += RunBytes(joined) - RunBytes(run) - RunBytes(zeros[i]) - 1;
    run = joined;
    after[before[i]] = after[i];
    if (after[i] < count) before[after[i]] = before[i];
  }
  return zeros;
}

}  // namespace

void ResampleEcho(std::span<const std::uint8_t> source, std::span<std::int32_t> target) {
  const std::size_t from = source.size();
  const std::size_t to = target.size();
  for (std::size_t i = 0; i < to; ++i) {
    const std::size_t nearest = from < to ? ((i + 1) * from - 1) / to : i * from / to;
    target[i] = from == 0 ? 0 : source[nearest] * 256;
  }
}

void WaveletTransform(std::span<std::int32_t> values, tWavelet direction) {
  if (direction == tWavelet::Forward) {
    for (std::size_t n = values.size(); n >= 4; n /= 2) Step(values.first(n), direction);
  } else {
    for (std::size_t n = 4; n <= values.size(); n *= 2) Step(values.first(n), direction);
  }
}

void CompressEcho(std::span<const std::int32_t> values, int budget, tStream& stream) {
  if (budget < kScaleBytes) return;
  std::vector<std::int32_t> c(values.begin(), values.end());
  c.resize(WholeBlocks(std::max<std::size_t>(c.size(), 1)));
  TransformBlocks(c, tWavelet::Forward);

  tByteArray codes;
  const int room = budget - kScaleBytes;
  const std::vector<int> zeros = ZerosAfter(c, room);
  const int largest = std::abs(*std::ranges::max_element(c, {}, [](int v) { return std::abs(v); }));
  const int scale = std::max(largest / kLargestStep, 1);
  for (std::size_t i = 0; i < c.size(); i += 1 + zeros[i]) {
    // The division may leave a step more than there are codes for.
    codes.push_back(std::clamp(c[i] / scale, -kZeroCode, kLargestStep) + kZeroCode);
    for (int left = zeros[i]; left > 0; left -= kLongestRun) {
      codes.push_back(kRunCode + std::min(left, kLongestRun) - 1);
    }
  }
  codes.resize(room);
  stream.WriteInt32(scale).WriteBytes(codes);
}

tByteArray DecompressEcho(tStream& stream, int budget, int count) {
  if (budget < kScaleBytes || budget > kLargestRecord || count < 1 || count > kLargestRecord) {
    return {};
  }
  std::int32_t scale = 0;
  tByteArray codes(budget - kScaleBytes);
  stream.ReadInt32(scale).ReadBytes(codes);

  std::vector<std::int32_t> c(WholeBlocks(count));
  std::size_t i = 0;
  for (std::uint8_t code : codes) {
    if (i >= c.size()) break;
    if (code >= kRunCode) {
      i += code - kRunCode + 1;
    } else {
      c[i++] = static_cast<std::int32_t>(std::int64_t{code - kZeroCode} * scale);
    }
  }
  TransformBlocks(c, tWavelet::Inverse);

  tByteArray echoes(count);
  std::ranges::transform(std::span(c).first(count), echoes.begin(), [](std::int32_t v) {
    const std::int32_t echo = v >> 8;
    return echo < kFaintestEcho ? 0 : std::min(echo, 255);
  });
  return echoes;
}
