#include "map/database/render/elevation_colour.h"

#include <algorithm>
#include <cstdint>

#include "graphics/display.h"

namespace {

constexpr int kLastStop = 3;

struct tRamp {
  tRgb stops[kLastStop + 1];
  int snow;
};
/** Level, falling, rising. */
constexpr tRamp kRamps[] = {
    {{{83, 113, 36}, {207, 181, 86}, {132, 90, 28}, {100, 52, 11}}, 216},
    {{{58, 79, 25}, {146, 128, 61}, {93, 64, 19}, {70, 37, 7}}, 153},
    {{{98, 133, 43}, {244, 214, 102}, {156, 107, 33}, {118, 62, 13}}, 255},
};

}  // namespace

tPixel ElevationColour(int height, int base, int step, int slopeBits, int ceiling) {
  const tRamp& ramp = kRamps[(slopeBits >> 14) % 3];
  if (height > ceiling) return MakeRgb555(ramp.snow, ramp.snow, ramp.snow, true);
  constexpr std::int64_t kEnd = kLastStop << 16;
  const std::int64_t along = height <= base ? 0
                             : step < 1
                                 ? kEnd
                                 : std::min(((height - std::int64_t{base}) << 16) / step, kEnd);
  const tRgb from = ramp.stops[along >> 16];
  const tRgb to = ramp.stops[std::min<std::int64_t>((along >> 16) + 1, kLastStop)];
  const auto between = [&](int a, int b) { return a + ((b - a) * int(along & 0xFFFF) >> 16); };
  return MakeRgb555(between(from.red, to.red), between(from.green, to.green),
                    between(from.blue, to.blue), true);
}
