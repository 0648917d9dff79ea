#include "graphics/raster.h"

// Sanitizers are not ready yet when the loader chooses between the two forms.
#if defined(__x86_64__) && !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
#define WIDEST_STORES __attribute__((target_clones("avx2", "default")))
#else
#define WIDEST_STORES
#endif

namespace {

constexpr int kAtOnce = 16;
typedef std::uint16_t tSixteen __attribute__((vector_size(2 * kAtOnce)));

}  // namespace

// In both, the first and the last store of a row overlap others, which spares loops over what is
// left.

WIDEST_STORES void FillRows(tPixel* to, std::ptrdiff_t stride, int width, int height,
                            tPixel colour) {
  if (width < kAtOnce) {
    for (; height-- > 0; to += stride) FillPixels(to, width, colour);
    return;
  }
  const tSixteen sixteen = tSixteen{} + colour;
  for (; height-- > 0; to += stride) {
    for (int i = 0; i < width - kAtOnce; i += kAtOnce) std::memcpy(to + i, &sixteen, 2 * kAtOnce);
    std::memcpy(to + width - kAtOnce, &sixteen, 2 * kAtOnce);
  }
}

WIDEST_STORES void CopyRows(tPixel* to, std::ptrdiff_t toStride, const tPixel* from,
                            std::ptrdiff_t fromStride, int width, int height) {
  if (width < kAtOnce) {
    for (; height-- > 0; to += toStride, from += fromStride) std::copy_n(from, width, to);
    return;
  }
  tSixteen sixteen;
  const auto copy = [&](int i) {
    std::memcpy(&sixteen, from + i, 2 * kAtOnce);
    std::memcpy(to + i, &sixteen, 2 * kAtOnce);
  };
  for (; height-- > 0; to += toStride, from += fromStride) {
    for (int i = 0; i < width - kAtOnce; i += kAtOnce) copy(i);
    copy(width - kAtOnce);
  }
}
