#include "sonar/engine/echoes.h"

#include <algorithm>

#include "core/geo/rounding.h"

namespace {

/** The samples that lie between two depths. */
template <class T>
std::span<T> Between(std::span<T> samples, const tDepthSpan& all, const tDepthSpan& part) {
  const auto count = static_cast<double>(samples.size());
  const auto indexOf = [&](double depth) {
    return RoundToInt32(std::clamp((depth - all.upper) / all.Height(), 0.0, 1.0) * count);
  };
  const int first = indexOf(part.upper);
  return samples.subspan(first, indexOf(part.lower) - first);
}

}  // namespace

void ResampleColumn(std::span<const std::uint8_t> from, std::span<std::uint8_t> to) {
  if (from.empty() || to.empty()) return;
  const std::size_t whole = from.size() / to.size();
  const std::size_t rest = from.size() % to.size();
  std::size_t first = 0;
  std::size_t carried = 0;
  for (std::uint8_t& sample : to) {
    std::size_t end = first + whole;
    if ((carried += rest) >= to.size()) {
      carried -= to.size();
      ++end;
    }
    std::uint8_t strongest = from[first];
    for (std::size_t i = first + 1; i < end; ++i) strongest = std::max(strongest, from[i]);
    sample = strongest;
    first = end;
  }
}

void PlaceSamples(std::span<const std::uint8_t> from, const tDepthSpan& fromSpan,
                  std::span<std::uint8_t> to, const tDepthSpan& toSpan) {
  std::ranges::fill(to, 0);
  const tDepthSpan shared{std::max(fromSpan.upper, toSpan.upper),
                          std::min(fromSpan.lower, toSpan.lower)};
  if (!(shared.Height() > 0)) return;
  ResampleColumn(Between(from, fromSpan, shared), Between(to, toSpan, shared));
}
