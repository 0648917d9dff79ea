#include "codec/jpeg2000/tile.h"

#include <cmath>

#include "codec/jpeg2000/failure.h"

namespace {

// A tile with more has been made to exhaust the decoder, not to show something.
constexpr uint64_t kMaxBlocks = 1 << 23;

/** The part of a tile-component that one band describes, after n halvings. */
tJ2kRect BandArea(const tJ2kRect& component, uint32_t n, tJ2kOrientation orientation) {
  const auto place = [n](uint32_t value, bool high) {
    return n == 0 ? value
                  : CeilShift(
                        value - (high ? std::min<uint64_t>(value, uint64_t{1} << (n - 1)) : 0), n);
  };
  const bool highX = orientation & 1, highY = orientation & 2;
  return {place(component.x0, highX), place(component.y0, highY), place(component.x1, highX),
          place(component.y1, highY)};
}

/** The cells of a grid with steps of 2^ex and 2^ey that an area touches. */
tJ2kRect Cells(const tJ2kRect& area, uint32_t ex, uint32_t ey) {
  if (area.IsEmpty()) return {};
  return {area.x0 >> ex, area.y0 >> ey, CeilShift(area.x1, ex), CeilShift(area.y1, ey)};
}

void SetQuantisation(tJ2kBand& band, uint32_t index, uint32_t r, const tJ2kComponent& info,
                     const tJ2kComponentCoding& style) {
  const bool derived = style.quantisation == 1;
  const uint32_t step = style.steps[derived ? 0 : index];
  int32_t exponent = static_cast<int32_t>(step >> 11);
  if (derived && r > 0) exponent -= static_cast<int32_t>(r) - 1;
  band.planes = style.guardBits + exponent - 1;
  if (style.reversible || style.quantisation == 0) return;
  // The range of a band grows by one bit for each direction in which it is high-pass.
  const int32_t range = info.depth + (band.orientation == kLL   ? 0
                                      : band.orientation == kHH ? 2
                                                                : 1);
  band.step = std::ldexp(1.0f + static_cast<float>(step & 0x7FF) / 2048.0f, range - exponent);
}

}  // namespace

tJ2kTile::tJ2kTile(tJ2kMemory& memory, const tJ2kImage& image, const tJ2kTileCoding& coding,
                   uint32_t index, uint32_t discard)
    : coding(memory),
      area(image.TileArea(index)),
      components(&memory),
      resolutions(&memory),
      precincts(&memory),
      blocks(&memory),
      nodes(&memory),
      chunks(&memory) {
  this->coding = coding;
  std::size_t resolutionCount = 0;
  for (const auto& style : coding.components) resolutionCount += style.levels + 1u;
  resolutions.reserve(resolutionCount);
  components.reserve(image.components.size());
  for (uint32_t c = 0; c < image.components.size(); ++c) {
    const tJ2kComponent& info = image.components[c];
    const tJ2kComponentCoding& style = coding.components[c];
    components.push_back(
        {area.Divided(info.dx, info.dy), static_cast<uint32_t>(resolutions.size()),
         static_cast<uint8_t>(style.levels - std::min<uint32_t>(style.levels, discard))});
    for (uint32_t r = 0; r <= style.levels; ++r) AddResolution(info, style, c, r);
  }
}

void tJ2kTile::AddResolution(const tJ2kComponent& info, const tJ2kComponentCoding& style,
                             uint32_t component, uint32_t r) {
  const tJ2kRect& whole = components[component].area;
  tJ2kResolution& resolution = resolutions.emplace_back();
  resolution.area = BandArea(whole, style.levels - r, kLL);
  resolution.ppx = style.precincts[r] & 0x0F;
  resolution.ppy = style.precincts[r] >> 4;
  const uint8_t halved = r > 0;
  resolution.xcb = std::min<uint8_t>(style.xcb, resolution.ppx - halved);
  resolution.ycb = std::min<uint8_t>(style.ycb, resolution.ppy - halved);
  resolution.bandCount = r > 0 ? 3 : 1;
  for (uint32_t b = 0; b < resolution.bandCount; ++b) {
    tJ2kBand& band = resolution.bands[b];
    band.orientation = static_cast<tJ2kOrientation>(r > 0 ? b + 1 : 0);
    band.area = BandArea(whole, style.levels - r + halved, band.orientation);
    SetQuantisation(band, r > 0 ? 3 * r - 2 + b : 0, r, info, style);
    band.grid = Cells(band.area, resolution.xcb, resolution.ycb);
    band.firstBlock = static_cast<uint32_t>(blocks.size());
    J2kRequire(blocks.size() + band.grid.Area() <= kMaxBlocks, kJ2kUnsupported);
    blocks.resize(blocks.size() + band.grid.Area());
  }
  resolution.precincts = Cells(resolution.area, resolution.ppx, resolution.ppy);
  resolution.firstPrecinct = static_cast<uint32_t>(precincts.size());
  J2kRequire(precincts.size() + resolution.precincts.Area() <= kMaxBlocks, kJ2kUnsupported);
  AddPrecincts(info, style, component, r, resolution);
}

void tJ2kTile::AddPrecincts(const tJ2kComponent& info, const tJ2kComponentCoding& style,
                            uint32_t component, uint32_t r, tJ2kResolution& resolution) {
  precincts.reserve(precincts.size() + resolution.precincts.Area());
  const uint32_t below = style.levels - r;
  const uint32_t halved = r > 0;
  // A first precinct that starts before the tile is met at the tile's edge.
  const auto place = [&](uint32_t cell, uint32_t exponent, uint32_t start, uint64_t d,
                         uint32_t edge) {
    const uint64_t origin = uint64_t{cell} << exponent;
    return origin < start ? edge : (origin << below) * d;
  };
  for (uint32_t y = resolution.precincts.y0; y < resolution.precincts.y1; ++y) {
    for (uint32_t x = resolution.precincts.x0; x < resolution.precincts.x1; ++x) {
      tJ2kPrecinct& precinct = precincts.emplace_back();
      precinct.component = static_cast<uint16_t>(component);
      precinct.resolution = static_cast<uint8_t>(r);
      precinct.nextLayer = 0;
      precinct.x = place(x, resolution.ppx, resolution.area.x0, info.dx, area.x0);
      precinct.y = place(y, resolution.ppy, resolution.area.y0, info.dy, area.y0);
      const uint32_t ex = resolution.ppx - halved, ey = resolution.ppy - halved;
      const auto edge = [](uint64_t cell, uint32_t exponent) {
        return static_cast<uint32_t>(std::min<uint64_t>(cell << exponent, kJ2kNone));
      };
      const tJ2kRect inBand{edge(x, ex), edge(y, ey), edge(uint64_t{x} + 1, ex),
                            edge(uint64_t{y} + 1, ey)};
      for (uint32_t b = 0; b < resolution.bandCount; ++b) {
        tJ2kPrecinct::tPart& part = precinct.parts[b];
        part.blocks =
            Cells(inBand.Clipped(resolution.bands[b].area), resolution.xcb, resolution.ycb);
        const uint32_t count = tJ2kTagTree(part.blocks.Width(), part.blocks.Height()).NodeCount();
        part.inclusionNodes = static_cast<uint32_t>(nodes.size());
        part.planeNodes = part.inclusionNodes + count;
        nodes.resize(nodes.size() + 2 * count);
      }
    }
  }
}
