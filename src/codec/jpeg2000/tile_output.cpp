#include "codec/jpeg2000/tile_output.h"

#include <cstring>
#include <type_traits>
#include <variant>

#include "codec/jpeg2000/scaler.h"
#include "codec/jpeg2000/wavelet.h"

namespace {

// Reversible samples of so many bit-planes stay within 16 bits on their whole way.
constexpr int32_t kMostPlanesOf16Bits = 13;

using tWavelet = std::variant<tJ2kWavelet<int16_t>, tJ2kWavelet<int32_t>, tJ2kWavelet<float>>;

uint32_t SampleSize(const tJ2kComponent& component) {
  return component.depth <= 8 ? 1 : component.depth <= 16 ? 2 : 4;
}

/** One tile-component on its way out. */
struct tRows {
  tWavelet wavelet;
  uint32_t component;
  tJ2kRect area;       // the part that is rebuilt, on the grid of the kept resolution
  uint64_t step;       // rows of the reference grid for each of its own
  uint32_t next;       // the row to come
  tJ2kRect output;     // the whole tile-component on its output grid
  uint32_t outputRow;  // on the same grid
  std::optional<tJ2kScaler> scaler;

  uint64_t NextOnReference() const { return next * step; }
  bool IsDone() const { return next >= area.y1; }
};

class tTileOutput {
 public:
  tTileOutput(tJ2kDecoder& decoder, const tJ2kTile& tile, const tJ2kVector<tJ2kRect>& windows,
              tJ2kBlockDecoder& blocks)
      : decoder(decoder),
        memory(decoder.memory),
        tile(tile),
        windows(windows),
        blocks(blocks),
        rows(&memory),
        rowOf(&memory),
        packed(&memory),
        wide(&memory),
        transformed(&memory) {
    const auto& components = decoder.image.components;
    transforms = tile.coding.componentTransform && !decoder.options.noComponentTransform;
    if (transforms) CheckTransform();
    rows.reserve(components.size());
    rowOf.resize(components.size(), kJ2kNone);
    for (uint32_t c = 0; c < components.size(); ++c) AddComponent(c);
    for (uint32_t c = 1; transforms && c < 3; ++c) {
      J2kRequire(rowOf[c] == rowOf[0] + (rowOf[0] == kJ2kNone ? 0 : c), kJ2kMixedSubsampling);
      J2kRequire(
          rowOf[0] == kJ2kNone || (rows[c].area == rows[0].area && rows[c].step == rows[0].step),
          kJ2kMixedSubsampling);
    }
  }

  void Run() {
    while (true) {
      uint64_t y = ~uint64_t{0};
      for (const tRows& row : rows) {
        if (!row.IsDone()) y = std::min(y, row.NextOnReference());
      }
      if (y == ~uint64_t{0}) return;
      hasTransformed = false;
      const auto& channels = decoder.file.Channels();
      for (uint32_t channel = 0; channel < channels.size(); ++channel) {
        const uint32_t index = rowOf[channels[channel]];
        if (index == kJ2kNone) continue;
        tRows& row = rows[index];
        if (!row.IsDone() && row.NextOnReference() == y) ProduceRow(row, channel);
      }
    }
  }

 private:
  void CheckTransform() const {
    J2kRequire(tile.components.size() >= 3, kJ2kBadComponentCount);
    const auto& coding = tile.coding.components;
    for (uint32_t c = 1; c < 3; ++c) {
      J2kRequire(
          coding[c].levels == coding[0].levels && coding[c].reversible == coding[0].reversible,
          kJ2kInconsistent);
    }
  }

  bool Needs32Bits(uint32_t component) const {
    if (decoder.options.force32Bit) return true;
    const uint32_t first = tile.components[component].firstResolution;
    for (uint32_t r = 0; r <= tile.coding.components[component].levels; ++r) {
      const tJ2kResolution& resolution = tile.resolutions[first + r];
      for (uint32_t b = 0; b < resolution.bandCount; ++b) {
        if (resolution.bands[b].planes > kMostPlanesOf16Bits) return true;
      }
    }
    return false;
  }

  tWavelet MakeWavelet(uint32_t c, const tJ2kRect& area) {
    if (!tile.coding.components[c].reversible) return tJ2kWavelet<float>(memory, tile, c, area);
    bool is32Bit = Needs32Bits(c);
    for (uint32_t other = 0; transforms && c < 3 && other < 3; ++other)
      is32Bit |= Needs32Bits(other);
    if (is32Bit) return tJ2kWavelet<int32_t>(memory, tile, c, area);
    return tJ2kWavelet<int16_t>(memory, tile, c, area);
  }

  void AddComponent(uint32_t c) {
    const tJ2kComponent& info = decoder.image.components[c];
    const tJ2kTileComponent& whole = tile.components[c];
    const tJ2kScale& scale = decoder.options.scale;
    const tJ2kRect output = scale.Area(whole.area);
    const tJ2kRect wanted = output.Clipped(windows[c]);
    if (wanted.IsEmpty()) return;

    const uint32_t discarded = tile.coding.components[c].levels - whole.keptLevels;
    const uint32_t averaged = scale.reduction >> discarded;
    const tJ2kRect kept = tile.resolutions[whole.firstResolution + whole.keptLevels].area;
    const bool isScaled = averaged > 1 || scale.enlargement > 1;
    // Scaling looks at neighbours, so it gets the whole tile-component.
    const tJ2kRect area = isScaled ? kept : wanted;
    rowOf[c] = static_cast<uint32_t>(rows.size());
    tRows& row = rows.emplace_back(tRows{MakeWavelet(c, area),
                                         c,
                                         area,
                                         uint64_t{info.dy} << discarded,
                                         area.y0,
                                         output,
                                         isScaled ? output.y0 : area.y0,
                                         {}});
    if (isScaled) {
      row.scaler.emplace(memory, kept.Width(), kept.Height(), averaged, scale.enlargement,
                         decoder.file.HasPalette());
    }
  }

  void ProduceRow(tRows& row, uint32_t channel) {
    decoder.options.abort.Ask();
    std::visit(
        [&](auto& wavelet) {
          if (transforms && row.component < 3) {
            DeliverTransformed(wavelet, row, channel);
          } else {
            Deliver(wavelet.NextRow(blocks), row, channel);
          }
        },
        row.wavelet);
    ++row.next;
  }

  /** The first of the three colours makes the rows of all. */
  template <class T>
  void DeliverTransformed(tJ2kWavelet<T>&, tRows& row, uint32_t channel) {
    const std::size_t width = row.area.Width();
    transformed.resize(std::max(transformed.size(), 3 * width * sizeof(int32_t)));
    T* const all = reinterpret_cast<T*>(transformed.data());
    T* const to[3] = {all, all + width, all + 2 * width};
    if (!hasTransformed) {
      const T* from[3];
      for (uint32_t c = 0; c < 3; ++c) {
        from[c] = std::get<tJ2kWavelet<T>>(rows[rowOf[c]].wavelet).NextRow(blocks);
      }
      UndoComponentTransform<T>(from, to, static_cast<uint32_t>(width));
      hasTransformed = true;
    }
    Deliver(to[row.component], row, channel);
  }

  template <class T>
  void Deliver(const T* from, tRows& row, uint32_t channel) {
    const tJ2kComponent& info = decoder.image.components[row.component];
    const tJ2kRange range{info.depth, info.isSigned};
    const uint32_t count = row.area.Width();
    const bool expands = decoder.options.expandBilevel && info.depth == 1;
    const uint32_t size = SampleSize(info);
    if (!row.scaler && !expands) {
      packed.resize(std::max<std::size_t>(packed.size(), std::size_t{count} * size));
      if (size == 1) Finish(packed.data(), from, count, range);
      if (size == 2) Finish(reinterpret_cast<uint16_t*>(packed.data()), from, count, range);
      if (size == 4) Finish(reinterpret_cast<uint32_t*>(packed.data()), from, count, range);
      Send(row, channel, row.outputRow++, row.area.x0, count, size);
      return;
    }
    packed.resize(std::max<std::size_t>(packed.size(), std::size_t{count} * sizeof(uint32_t)));
    auto* const finished = reinterpret_cast<uint32_t*>(packed.data());
    Finish(finished, from, count, range);
    wide.resize(count);
    for (uint32_t i = 0; i < count; ++i) {
      wide[i] =
          info.isSigned ? static_cast<int32_t>(finished[i]) : tJ2kScaler::tSample{finished[i]};
      if (expands) wide[i] = wide[i] ? 255 : 0;
    }
    const auto deliver = [&](const tJ2kScaler::tSample* samples, std::size_t length) {
      // Cells that reach beyond the tile-component belong to the next one.
      const uint32_t kept = std::min(static_cast<uint32_t>(length), row.output.Width());
      if (row.outputRow >= row.output.y1) return;
      Pack(samples, kept, size);
      Send(row, channel, row.outputRow++, row.scaler ? row.output.x0 : row.area.x0, kept, size);
    };
    row.scaler ? row.scaler->Add(wide.data(), deliver) : deliver(wide.data(), count);
  }

  void Pack(const tJ2kScaler::tSample* samples, uint32_t count, uint32_t size) {
    packed.resize(std::max<std::size_t>(packed.size(), std::size_t{count} * size));
    for (uint32_t i = 0; i < count; ++i) std::memcpy(&packed[i * size], &samples[i], size);
  }

  /** Clips the packed row to the window and hands it out. */
  void Send(const tRows& row, uint32_t channel, uint32_t y, uint32_t x, uint32_t count,
            uint32_t size) {
    const tJ2kRect& window = windows[row.component];
    const uint32_t start = std::max(x, window.x0), end = std::min(x + count, window.x1);
    const tJ2kOptions& options = decoder.options;
    if (y < window.y0 || y >= window.y1 || start >= end || !options.row) return;
    uint8_t* samples = packed.data() + (start - x) * size;
    if (options.otherByteOrder && size > 1) {
      for (uint32_t i = 0; i < end - start; ++i) {
        std::reverse(samples + i * size, samples + (i + 1) * size);
      }
    }
    const int32_t result =
        options.row(samples, static_cast<int32_t>(channel), static_cast<int32_t>(y - window.y0),
                    static_cast<int32_t>(start - window.x0), static_cast<int32_t>(end - start),
                    options.rowArgument);
    if (result) throw tJ2kFailure{result};
  }

  const tJ2kDecoder& decoder;
  tJ2kMemory& memory;
  const tJ2kTile& tile;
  const tJ2kVector<tJ2kRect>& windows;
  tJ2kBlockDecoder& blocks;
  tJ2kVector<tRows> rows;
  tJ2kVector<uint32_t> rowOf;  // by component
  tJ2kVector<uint8_t> packed;
  tJ2kVector<tJ2kScaler::tSample> wide;
  tJ2kVector<uint8_t> transformed;
  bool transforms = false;
  bool hasTransformed = false;
};

}  // namespace

void J2kDeliverTile(tJ2kDecoder& decoder, const tJ2kTile& tile, const tJ2kVector<tJ2kRect>& windows,
                    tJ2kBlockDecoder& blocks) {
  tTileOutput(decoder, tile, windows, blocks).Run();
}
