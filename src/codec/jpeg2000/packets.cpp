#include "codec/jpeg2000/packets.h"

#include <bit>
#include <numeric>
#include <tuple>

#include "codec/jpeg2000/failure.h"
#include "codec/jpeg2000/headers.h"

namespace {

constexpr uint32_t kAnyPasses = 1000;
constexpr uint32_t kMostPasses = 255;
constexpr std::size_t kSpareVolumes = 32;
constexpr uint8_t kSopMarker = 0x91, kEphMarker = 0x92;
constexpr uint32_t kMaxLengthBits = 32;
constexpr int32_t kMaxPlanes = 30;  // a word has room for so many beside the sign and a half

uint32_t ReadPassCount(tJ2kBitReader& in) {
  if (!in.Bit()) return 1;
  if (!in.Bit()) return 2;
  uint32_t more = in.Bits(2);
  if (more < 3) return 3 + more;
  more = in.Bits(5);
  if (more < 31) return 6 + more;
  return 37 + in.Bits(7);
}

/** The order within a volume; precincts that are equal in it keep the order of their making. */
using tOrderKey = std::tuple<uint64_t, uint64_t, uint64_t, uint64_t>;

tOrderKey OrderKey(uint8_t progression, const tJ2kPrecinct& p) {
  switch (progression) {
    case kRpcl:
      return {p.resolution, p.y, p.x, p.component};
    case kPcrl:
      return {p.y, p.x, p.component, p.resolution};
    case kCprl:
      return {p.component, p.y, p.x, p.resolution};
    default:
      return {p.resolution, p.component, 0, 0};
  }
}

}  // namespace

uint32_t J2kPassesInSegment(const tJ2kBlockStyle& style, uint32_t pass) {
  if (style.terminate) return 1;
  if (!style.bypass) return kAnyPasses;
  if (pass < 10) return 10 - pass;
  return (pass - 10) % 3 == 0 ? 2 : 1;
}

tJ2kPacketReader::tJ2kPacketReader(tJ2kMemory& memory, tJ2kStream& stream, tJ2kTile& tile,
                                   const tJ2kAbort& abort)
    : stream(stream), tile(tile), abort(abort), volumes(&memory), order(&memory), packed(&memory) {
  order.reserve(tile.precincts.size());
}

void tJ2kPacketReader::Follow(const tJ2kTileCoding& coding) {
  const auto componentCount = static_cast<uint32_t>(tile.components.size());
  const std::size_t before = volumes.size();
  if (coding.ownChanges && !followsTile) {
    followsTile = true;
    followed = 0;
  }
  for (; followed < coding.changes.size(); ++followed) {
    tJ2kVolume v = coding.changes[followed];
    J2kRequire(v.progression < kProgressionCount, kJ2kInconsistent);
    v.endComponent = std::min(v.endComponent, componentCount);
    v.endLayer = std::min<uint32_t>(v.endLayer, tile.coding.layers);
    if (v.endLayer > 0) volumes.push_back(v);
  }
  // Each change that is of use brings a new layer to a resolution of a component.
  J2kRequire(volumes.size() <=
                 std::max<std::size_t>(tile.resolutions.size() * tile.coding.layers, kSpareVolumes),
             kJ2kInconsistent);
  if (volumes.empty()) volumes.push_back(WholeTile());
  if (volume == before) StartVolume();
}

tJ2kVolume tJ2kPacketReader::WholeTile() const {
  const tJ2kTileCoding& coding = tile.coding;
  // Where the discarded resolutions come last, their packets need not be read.
  const bool keptFirst = coding.progression == kRlcp || coding.progression == kRpcl ||
                         (coding.progression == kLrcp && coding.layers == 1);
  uint32_t resolutions = 0;
  for (std::size_t c = 0; c < tile.components.size(); ++c) {
    const uint32_t levels = keptFirst ? tile.components[c].keptLevels : coding.components[c].levels;
    resolutions = std::max(resolutions, levels + 1);
  }
  return {coding.progression, 0, static_cast<uint32_t>(tile.components.size()),
          coding.layers,      0, resolutions};
}

void tJ2kPacketReader::StartVolume() {
  order.clear();
  runStart = runEnd = at = layer = 0;
  if (volume == volumes.size()) return;
  const tJ2kVolume& v = volumes[volume];
  endLayer = v.endLayer;
  for (uint32_t i = 0; i < tile.precincts.size(); ++i) {
    const tJ2kPrecinct& p = tile.precincts[i];
    if (p.component >= v.firstComponent && p.component < v.endComponent &&
        p.resolution >= v.firstResolution && p.resolution < v.endResolution) {
      order.push_back(i);
    }
  }
  std::sort(order.begin(), order.end(), [&](uint32_t a, uint32_t b) {
    return std::tuple(OrderKey(v.progression, tile.precincts[a]), a) <
           std::tuple(OrderKey(v.progression, tile.precincts[b]), b);
  });
}

bool tJ2kPacketReader::NextPacket() {
  while (volume < volumes.size()) {
    abort.Ask();
    const uint8_t progression = volumes[volume].progression;
    if (at < runEnd) return true;
    if (runEnd > runStart && ++layer < endLayer) {
      at = runStart;
      continue;
    }
    if (runEnd == order.size() || endLayer == 0) {
      ++volume;
      StartVolume();
      continue;
    }
    runStart = at = runEnd;
    layer = 0;
    const auto sameRun = [&](uint32_t next) {
      return progression == kLrcp ||
             (progression == kRlcp &&
              tile.precincts[order[next]].resolution == tile.precincts[order[runStart]].resolution);
    };
    do ++runEnd;
    while (runEnd < order.size() && sameRun(runEnd));
  }
  return false;
}

void tJ2kPacketReader::AddPackedHeaders(std::span<const uint8_t> headers) {
  isPacked = true;
  packed.insert(packed.end(), headers.begin(), headers.end());
}

void tJ2kPacketReader::ReadTilePart(uint32_t position, uint32_t end) {
  tJ2kBitReader header = isPacked ? tJ2kBitReader(packed) : tJ2kBitReader(stream);
  header.MoveTo(packedAt);
  uint32_t body = position;
  while (NextPacket()) {
    tJ2kPrecinct& precinct = tile.precincts[order[at]];
    // Volumes may overlap; a packet comes only once.
    if (precinct.nextLayer == layer) {
      if (end ? body >= end : J2kIsEndOfCodestream(stream, body)) break;
      if (isPacked && header.Position() >= packed.size()) break;
      ReadPacket(precinct, header, body);
      ++precinct.nextLayer;
    }
    ++at;
  }
  if (isPacked) packedAt = header.Position();
}

bool tJ2kPacketReader::MissesPackets() {
  // Headers that are left over stand for packets that are empty.
  if (isPacked && packedAt < packed.size()) return false;
  for (; NextPacket(); ++at) {
    if (tile.precincts[order[at]].nextLayer == layer) return true;
  }
  return false;
}

bool tJ2kPacketReader::HasWholeLayers() const {
  return std::ranges::all_of(tile.precincts, [&](const tJ2kPrecinct& precinct) {
    return precinct.nextLayer > 0 && precinct.nextLayer == tile.precincts.front().nextLayer;
  });
}

void tJ2kPacketReader::ReadPacket(tJ2kPrecinct& precinct, tJ2kBitReader& header, uint32_t& body) {
  const tJ2kTileCoding& coding = tile.coding;
  if (!isPacked) header.MoveTo(body);
  if (coding.sop) header.Skip(kSopMarker, 6);
  const auto firstNew = static_cast<uint32_t>(tile.chunks.size());
  if (header.Bit()) ReadBlocks(precinct, header);
  header.Align();
  if (coding.eph) header.Skip(kEphMarker, 2);

  if (!isPacked) {
    body = header.Position();
  } else if (coding.sop && stream.Peek(body) == 0xFF && stream.Peek(body + 1) == kSopMarker) {
    body += 6;
  }
  for (uint32_t i = firstNew; i < tile.chunks.size(); ++i) {
    tJ2kChunk& chunk = tile.chunks[i];
    chunk.position = body;
    J2kRequire(body + chunk.length >= body, kJ2kDataEnded);
    body += chunk.length;
  }
}

void tJ2kPacketReader::ReadBlocks(tJ2kPrecinct& precinct, tJ2kBitReader& header) {
  const tJ2kComponentCoding& coding = tile.coding.components[precinct.component];
  const tJ2kResolution& resolution =
      tile.resolutions[tile.components[precinct.component].firstResolution + precinct.resolution];
  for (uint32_t b = 0; b < resolution.bandCount; ++b) {
    const tJ2kBand& band = resolution.bands[b];
    const tJ2kPrecinct::tPart& part = precinct.parts[b];
    const tJ2kTagTree tree(part.blocks.Width(), part.blocks.Height());
    for (uint32_t y = part.blocks.y0; y < part.blocks.y1; ++y) {
      for (uint32_t x = part.blocks.x0; x < part.blocks.x1; ++x) {
        tJ2kCodeBlock& block =
            tile.blocks[band.firstBlock + (y - band.grid.y0) * band.grid.Width() + x -
                        band.grid.x0];
        const uint32_t leafX = x - part.blocks.x0, leafY = y - part.blocks.y0;
        if (block.included) {
          if (!header.Bit()) continue;
        } else {
          if (!tree.IsBelow(layer + 1, leafX, leafY, &tile.nodes[part.inclusionNodes], header)) {
            continue;
          }
          block.included = true;
          int32_t missing = 0;
          while (!tree.IsBelow(missing + 1, leafX, leafY, &tile.nodes[part.planeNodes], header)) {
            ++missing;
          }
          // A code-block of impossible depth stays empty.
          const int32_t planes = band.planes + coding.roiShift - missing;
          block.planes = static_cast<uint8_t>(planes > 0 && planes <= kMaxPlanes ? planes : 0);
        }
        ReadContribution(block, coding, header);
      }
    }
  }
}

void tJ2kPacketReader::ReadContribution(tJ2kCodeBlock& block, const tJ2kComponentCoding& coding,
                                        tJ2kBitReader& header) {
  uint32_t passes = ReadPassCount(header);
  while (header.Bit()) {
    J2kRequire(++block.lengthBits <= kMaxLengthBits, kJ2kDataEnded);
  }
  // Some encoders write more passes than there are planes for; those are never decoded.
  J2kRequire(block.planes == 0 || block.passes + passes <= kMostPasses, kJ2kDataEnded);
  while (passes) {
    const uint32_t taken = std::min(passes, J2kPassesInSegment(coding.blocks, block.passes));
    const uint32_t bits = block.lengthBits + std::bit_width(taken) - 1;
    J2kRequire(bits <= kMaxLengthBits, kJ2kDataEnded);
    const auto chunk = static_cast<uint32_t>(tile.chunks.size());
    // Where it lies is known when the whole header has been read.
    tile.chunks.push_back({kJ2kNone, header.Bits(bits), kJ2kNone, taken});
    if (block.lastChunk == kJ2kNone) {
      block.firstChunk = chunk;
    } else {
      tile.chunks[block.lastChunk].next = chunk;
    }
    block.lastChunk = chunk;
    block.passes = static_cast<uint16_t>(block.passes + taken);
    passes -= taken;
  }
}
