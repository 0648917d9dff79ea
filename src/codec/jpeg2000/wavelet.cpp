#include "codec/jpeg2000/wavelet.h"

#include <type_traits>

namespace {

constexpr uint32_t kBorder = 8;  // samples around each row, of which the lifting uses one

/** A lifting step looks at the next sample on each side, so this far reaches what lies outside. */
template <class T>
constexpr uint32_t kReach = kLiftingSteps<T>;

/** The part of a band that a part of its resolution is made from. */
tJ2kRect InBand(const tJ2kRect& r, tJ2kOrientation orientation) {
  const uint32_t lowX = !(orientation & 1), lowY = !(orientation & 2);
  return {(r.x0 + lowX) / 2, (r.y0 + lowY) / 2, (r.x1 + lowX) / 2, (r.y1 + lowY) / 2};
}

/** Values coded on top of all others stand above 2^shift; they come back down. */
void LowerRegionOfInterest(tJ2kBlockDecoder::tValue* values, uint32_t count, uint32_t shift) {
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t magnitude = values[i] & 0x7FFFFFFF;
    if (magnitude >> shift > 1) values[i] = (values[i] & 0x80000000) | magnitude >> shift;
  }
}

}  // namespace

template <class T>
tJ2kBandReader<T>::tJ2kBandReader(tJ2kMemory& memory, const tJ2kTile& tile,
                                  const tJ2kResolution& resolution, const tJ2kBand& band,
                                  const tJ2kComponentCoding& coding, const tJ2kRect& window,
                                  float gain)
    : tile(&tile),
      band(&band),
      coding(&coding),
      xcb(resolution.xcb),
      ycb(resolution.ycb),
      window(window.Clipped(band.area)),
      scale(band.step * gain / 2),
      strip(&memory),
      y(this->window.y0) {
  if (this->window.IsEmpty()) this->window = {};
  stripStart = stripEnd = y;
  stride = this->window.Width() + 2 * kBorder;
  const uint32_t rows = std::min(this->window.Height(), 1u << ycb);
  strip.resize(std::size_t{stride} * std::max(rows, 1u));
}

template <class T>
T* tJ2kBandReader<T>::NextRow(tJ2kBlockDecoder& blocks) {
  if (window.IsEmpty()) return strip.data() + kBorder;
  if (y == stripEnd) ReadStrip(blocks);
  return strip.data() + std::size_t{stride} * (y++ - stripStart) + kBorder;
}

template <class T>
void tJ2kBandReader<T>::ReadStrip(tJ2kBlockDecoder& blocks) {
  const uint32_t row = y >> ycb;
  stripStart = y;
  stripEnd = static_cast<uint32_t>(std::min<uint64_t>(uint64_t{row + 1} << ycb, window.y1));
  for (uint32_t column = window.x0 >> xcb; column < CeilShift(window.x1, xcb); ++column) {
    const tJ2kCodeBlock& block =
        tile->blocks[band->firstBlock + (row - band->grid.y0) * band->grid.Width() + column -
                     band->grid.x0];
    const auto edge = [](uint64_t cell, uint32_t exponent) {
      return static_cast<uint32_t>(std::min<uint64_t>(cell << exponent, kJ2kNone));
    };
    const tJ2kRect area =
        tJ2kRect{edge(column, xcb), edge(row, ycb), edge(column + 1ull, xcb), edge(row + 1ull, ycb)}
            .Clipped(band->area);
    const tJ2kRect wanted = area.Clipped({window.x0, stripStart, window.x1, stripEnd});
    T* to = strip.data() + kBorder + wanted.x0 - window.x0;
    if (block.passes == 0 || block.planes == 0) {
      for (uint32_t i = 0; i < wanted.Height(); ++i, to += stride)
        std::fill_n(to, wanted.Width(), T{});
      continue;
    }
    tJ2kBlockDecoder::tValue* values =
        blocks.Decode(*tile, block, area.Width(), area.Height(), band->orientation, coding->blocks);
    if (coding->roiShift && coding->roiShift < 31) {
      LowerRegionOfInterest(values, blocks.Stride() * area.Height(), coding->roiShift);
    }
    values += (wanted.y0 - area.y0) * blocks.Stride() + wanted.x0 - area.x0;
    for (uint32_t i = 0; i < wanted.Height(); ++i, to += stride, values += blocks.Stride()) {
      Dequantise(to, values, wanted.Width(), scale);
    }
  }
}

template <class T>
tJ2kWavelet<T>::tJ2kWavelet(tJ2kMemory& memory, const tJ2kTile& tile, uint32_t component,
                            const tJ2kRect& window)
    : lowest(&memory), levels(&memory), scratch(&memory) {
  const tJ2kTileComponent& whole = tile.components[component];
  const tJ2kComponentCoding& coding = tile.coding.components[component];
  const tJ2kResolution* resolutions = &tile.resolutions[whole.firstResolution];
  levels.reserve(whole.keptLevels);
  for (uint32_t r = 0; r < whole.keptLevels; ++r) levels.push_back(tLevel(memory));

  tJ2kRect wanted = window;
  uint32_t widest = 0;
  float gain = 1;  // that the irreversible transform expects of what comes from below
  for (uint32_t r = whole.keptLevels; r > 0; --r) {
    const tJ2kResolution& resolution = resolutions[r];
    tLevel& level = levels[r - 1];
    level.wanted = wanted;
    level.area = wanted.Wider(kReach<T>).Clipped(resolution.area);
    level.out = wanted.y0 - level.area.y0;
    level.stride = level.area.Width() + 2 * kBorder;
    level.rows.resize(std::size_t{level.stride} * kRows);
    widest = std::max(widest, level.area.Width());
    const float gainX = resolution.area.Width() > 1 ? kLiftingGain : 1;
    const float gainY = resolution.area.Height() > 1 ? kLiftingGain : 1;
    level.bands.reserve(3);
    for (const tJ2kBand& band : resolution.bands) {
      const float x = band.orientation & 1 ? 1 / gainX : gainX;
      const float y = band.orientation & 2 ? 1 / gainY : gainY;
      level.bands.emplace_back(memory, tile, resolution, band, coding,
                               InBand(level.area, band.orientation), gain * x * y);
    }
    wanted = InBand(level.area, kLL);
    gain *= gainX * gainY;
  }
  lowest.emplace_back(memory, tile, resolutions[0], resolutions[0].bands[0], coding, wanted, gain);
  scratch.resize(2 * (std::size_t{widest} + 8));
}

template <class T>
const T* tJ2kWavelet<T>::Row(uint32_t resolution, tJ2kBlockDecoder& blocks) {
  if (resolution == 0) return lowest[0].NextRow(blocks);
  tLevel& level = levels[resolution - 1];
  if (level.wanted.IsEmpty()) return scratch.data();
  while (level.read <= level.out + kSteps) Advance(resolution, blocks);
  return level.At(level.out++) + level.wanted.x0 - level.area.x0;
}

/** Takes in one row, filtered horizontally, and makes all vertical lifting steps that have become
 *  possible with it. Step k then changes the row k above it, between its neighbours. */
template <class T>
void tJ2kWavelet<T>::Advance(uint32_t resolution, tJ2kBlockDecoder& blocks) {
  tLevel& level = levels[resolution - 1];
  const uint32_t height = level.area.Height(), width = level.area.Width();
  const uint32_t row = level.read++;
  const bool startsHigh = level.area.x0 & 1;
  const auto isHigh = [&](uint32_t r) { return (level.area.y0 + r) & 1; };
  if (row < height) {
    if (isHigh(row)) {
      const T* low = level.bands[1].NextRow(blocks);
      Merge(level.At(row), width, startsHigh, low, level.bands[2].NextRow(blocks), scratch.data());
    } else {
      const T* low = Row(resolution - 1, blocks);
      Merge(level.At(row), width, startsHigh, low, level.bands[0].NextRow(blocks), scratch.data());
    }
  }
  if (height == 1) {
    if (row == 0 && isHigh(0)) Halve(level.At(0), width);
    return;
  }
  for (uint32_t step = 1; step <= kSteps && step <= row; ++step) {
    const uint32_t lifted = row - step;
    // Low rows take the first and third step, high ones the second and fourth.
    if (lifted >= height || isHigh(lifted) != (step % 2 == 0)) continue;
    const uint32_t before = lifted ? lifted - 1 : 1;
    const uint32_t after = lifted + 1 < height ? lifted + 1 : lifted - 1;
    Lift(step, level.At(lifted), level.At(before), level.At(after), width);
  }
}

template class tJ2kBandReader<int16_t>;
template class tJ2kBandReader<int32_t>;
template class tJ2kBandReader<float>;
template class tJ2kWavelet<int16_t>;
template class tJ2kWavelet<int32_t>;
template class tJ2kWavelet<float>;
