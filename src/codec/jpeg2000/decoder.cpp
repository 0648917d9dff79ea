#include "codec/jpeg2000/decoder.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <new>
#include <utility>

#include "codec/jpeg2000/packets.h"
#include "codec/jpeg2000/tile_output.h"

namespace {

void* HeapAllocate(std::size_t size, void*) { return std::malloc(size); }
int32_t HeapFree(void* block, void*) {
  std::free(block);
  return 0;
}

void CheckComponentTransform(const tJ2kImage& image) {
  if (!image.coding.componentTransform) return;
  const auto& components = image.components;
  J2kRequire(components.size() >= 3, kJ2kBadComponentCount);
  for (uint32_t c = 1; c < 3; ++c) {
    J2kRequire(components[c].depth == components[0].depth, kJ2kMixedDepths);
    J2kRequire(components[c].dx == components[0].dx && components[c].dy == components[0].dy,
               kJ2kMixedSubsampling);
  }
}

/** The tile-parts as the main header tells their lengths. False when it doesn't, or when no wanted
 *  one begins where it should. */
bool FindTilePartsByLength(tJ2kDecoder& decoder, const tJ2kVector<bool>& wanted) {
  const tJ2kImage& image = decoder.image;
  decoder.tileParts.clear();
  uint64_t position = image.firstTilePart;
  for (const auto& segment : image.tilePartLengths) {
    for (const auto& part : segment) {
      const uint64_t end = position + part.length;
      if (part.tile >= image.TileCount() || end > 0xFFFFFFFF) return false;
      decoder.tileParts.push_back(
          {part.tile, static_cast<uint32_t>(position), static_cast<uint32_t>(end), 0});
      position = end;
    }
  }
  for (const tJ2kTilePart& part : decoder.tileParts) {
    if (!wanted[part.tile]) continue;
    try {
      const tJ2kTilePart found = J2kReadTilePartStart(*decoder.stream, part.position, image);
      if (found.tile != part.tile || found.end != part.end) return false;
    } catch (const tJ2kFailure&) {
      return false;
    }
  }
  return !decoder.tileParts.empty() &&
         J2kIsEndOfCodestream(*decoder.stream, decoder.tileParts.back().end);
}

/** From one tile-part to the next. What lies behind a damaged one cannot be found. */
void FindTilePartsInOrder(tJ2kDecoder& decoder) {
  decoder.tileParts.clear();
  uint32_t position = decoder.image.firstTilePart;
  while (!J2kIsEndOfCodestream(*decoder.stream, position)) {
    try {
      decoder.tileParts.push_back(J2kReadTilePartStart(*decoder.stream, position, decoder.image));
    } catch (const tJ2kFailure&) {
      return;
    }
    const uint32_t end = decoder.tileParts.back().end;
    if (end <= position) return;
    position = end;
  }
}

/** Splits the packet headers of the main header: each tile-part's begin with their length. */
void ReadPackedHeaders(tJ2kDecoder& decoder) {
  tJ2kVector<uint8_t> all(&decoder.memory);
  for (const tJ2kStretch& segment : decoder.image.packedHeaders) {
    const std::size_t before = all.size();
    all.resize(before + segment.length);
    J2kRequire(decoder.stream->Read(segment.position, segment.length, all.data() + before) ==
                   segment.length,
               kJ2kDataEnded);
  }
  std::size_t at = 0;
  while (all.size() - at >= 4) {
    const std::size_t length = J2kNumber(&all[at]);
    at += 4;
    J2kRequire(length <= all.size() - at, kJ2kDataEnded);
    decoder.packedHeaders.emplace_back(all.begin() + static_cast<std::ptrdiff_t>(at),
                                       all.begin() + static_cast<std::ptrdiff_t>(at + length));
    at += length;
  }
}

void FindTileParts(tJ2kDecoder& decoder, const tJ2kVector<bool>& wanted) {
  if (decoder.hasTileParts) return;
  const bool byLength = FindTilePartsByLength(decoder, wanted);
  if (!byLength) FindTilePartsInOrder(decoder);
  if (!decoder.image.packedHeaders.empty() && decoder.packedHeaders.empty()) {
    ReadPackedHeaders(decoder);
  }
  for (uint32_t i = 0; i < decoder.tileParts.size(); ++i) decoder.tileParts[i].order = i;
  std::sort(decoder.tileParts.begin(), decoder.tileParts.end(),
            [](const tJ2kTilePart& a, const tJ2kTilePart& b) {
              return std::pair(a.tile, a.order) < std::pair(b.tile, b.order);
            });
  // Lengths told by the main header were checked for the wanted tiles only.
  decoder.hasTileParts = !byLength;
}

/** Reads one tile's headers; `read` gets each tile-part with where its packets begin, until it has
 *  seen enough. A tile-part whose header is damaged is left out and told in the result. */
template <class tRead>
int32_t ReadTileParts(tJ2kDecoder& decoder, uint32_t index, tJ2kTileCoding& coding, tRead&& read) {
  int32_t result = kJ2kOk;
  auto part = std::lower_bound(decoder.tileParts.begin(), decoder.tileParts.end(), index,
                               [](const tJ2kTilePart& p, uint32_t tile) { return p.tile < tile; });
  for (; part != decoder.tileParts.end() && part->tile == index; ++part) {
    tJ2kVector<tJ2kStretch> packed(&decoder.memory);
    uint32_t packets = 0;
    try {
      packets = J2kReadTilePartHeader(*decoder.stream, *part, decoder.image, coding, packed);
    } catch (const tJ2kFailure& failure) {
      result = failure.result;
      continue;
    }
    if (!read(*part, packets, packed)) break;
  }
  return result;
}

/** How many levels are left out to reduce the picture; what is missing is done by averaging. */
uint32_t DiscardedLevels(const tJ2kDecoder& decoder) {
  const auto halvings = static_cast<uint32_t>(std::countr_zero(decoder.options.scale.reduction));
  if (decoder.file.HasPalette()) return 0;
  const tJ2kImage& image = decoder.image;
  if (decoder.options.expandBilevel && image.components.size() == 1 &&
      image.components[0].depth == 1 && image.coding.components[0].levels > 0) {
    // Averaging the last steps gives levels of grey.
    const uint32_t fewer = halvings - std::min(halvings, halvings > 1 ? 2u : 1u);
    return std::min<uint32_t>(fewer, image.coding.components[0].levels - 1u);
  }
  return halvings;
}

bool EndsProperly(tJ2kDecoder& decoder) {
  constexpr uint8_t kEndMarker = 0xD9;
  const uint32_t end = std::ranges::max(decoder.tileParts, {}, &tJ2kTilePart::end).end;
  return decoder.stream->Peek(end) == 0xFF && decoder.stream->Peek(end + 1) == kEndMarker;
}

int32_t DecodeTile(tJ2kDecoder& decoder, uint32_t index, const tJ2kVector<tJ2kRect>& windows,
                   tJ2kBlockDecoder& blocks) {
  tJ2kTileCoding coding(decoder.memory);
  coding = decoder.image.coding;
  std::optional<tJ2kTile> tile;
  std::optional<tJ2kPacketReader> packets;
  tJ2kVector<uint8_t> headers(&decoder.memory);
  int32_t damage = kJ2kOk;
  const auto read = [&](const tJ2kTilePart& part, uint32_t position, const auto& packed) {
    if (!tile) {
      tile.emplace(decoder.memory, decoder.image, coding, index, DiscardedLevels(decoder));
      packets.emplace(decoder.memory, *decoder.stream, *tile, decoder.options.abort);
    }
    packets->Follow(coding);
    if (!decoder.image.packedHeaders.empty()) {
      J2kRequire(part.order < decoder.packedHeaders.size(), kJ2kDataEnded);
      packets->AddPackedHeaders(decoder.packedHeaders[part.order]);
    }
    for (const tJ2kStretch& segment : packed) {
      headers.resize(segment.length);
      J2kRequire(
          decoder.stream->Read(segment.position, segment.length, headers.data()) == segment.length,
          kJ2kDataEnded);
      packets->AddPackedHeaders(headers);
    }
    try {
      packets->ReadTilePart(position, part.end);
    } catch (const tJ2kFailure& failure) {
      if (failure.result != kJ2kDataEnded) throw;
      // The packets before it still make a picture, if a coarser one.
      damage = failure.result;
    }
    return !damage;
  };
  int32_t result = ReadTileParts(decoder, index, coding, read);
  if (!result) result = damage;
  if (!tile) return result ? result : int32_t{kJ2kDataEnded};
  // A file may leave out the last layers that it has announced.
  if (!result && packets->MissesPackets() &&
      !(packets->HasWholeLayers() && EndsProperly(decoder))) {
    result = kJ2kDataEnded;
  }
  J2kDeliverTile(decoder, *tile, windows, blocks);
  return result;
}

/** The wanted part of each component, on its output grid. */
tJ2kVector<tJ2kRect> MapWindow(tJ2kDecoder& decoder, tJ2kRect window) {
  const tJ2kScale& scale = decoder.options.scale;
  const auto& components = decoder.image.components;
  const tJ2kRect first = scale.Area(components[0].area);
  const bool whole = window.x0 == window.x1 && window.y0 == window.y1;
  tJ2kVector<tJ2kRect> windows(&decoder.memory);
  for (const tJ2kComponent& component : components) {
    const tJ2kRect all = scale.Area(component.area);
    tJ2kRect mine = all;
    if (!whole) {
      // Over the reference grid, which has `from` columns for each of the first component's.
      const auto place = [&](uint32_t edge, uint32_t origin, uint32_t end, uint64_t from,
                             uint64_t to) {
        const uint64_t at = std::min<uint64_t>(uint64_t{edge} + origin, end);
        return CeilDivide(at * from, to);
      };
      mine = tJ2kRect{place(window.x0, first.x0, first.x1, components[0].dx, component.dx),
                      place(window.y0, first.y0, first.y1, components[0].dy, component.dy),
                      place(window.x1, first.x0, first.x1, components[0].dx, component.dx),
                      place(window.y1, first.y0, first.y1, components[0].dy, component.dy)}
                 .Clipped(all);
    }
    J2kRequire(!mine.IsEmpty(), kJ2kEmptyWindow);
    windows.push_back(mine);
  }
  return windows;
}

int32_t DecodeWindow(tJ2kDecoder& decoder, const tJ2kRect& window) {
  const tJ2kImage& image = decoder.image;
  const tJ2kVector<tJ2kRect> windows = MapWindow(decoder, window);
  tJ2kVector<bool> wanted(image.TileCount(), false, &decoder.memory);
  for (uint32_t tile = 0; tile < image.TileCount(); ++tile) {
    for (uint32_t c = 0; c < windows.size() && !wanted[tile]; ++c) {
      const tJ2kComponent& component = image.components[c];
      const tJ2kRect area = image.TileArea(tile).Divided(component.dx, component.dy);
      wanted[tile] = !decoder.options.scale.Area(area).Clipped(windows[c]).IsEmpty();
    }
  }
  FindTileParts(decoder, wanted);
  int32_t result = kJ2kOk;
  tJ2kBlockDecoder blocks(decoder.memory, *decoder.stream, decoder.options.abort);
  for (uint32_t tile = 0; tile < image.TileCount(); ++tile) {
    if (!wanted[tile]) continue;
    const int32_t ofTile = DecodeTile(decoder, tile, windows, blocks);
    if (!result) result = ofTile;
  }
  if (!result && blocks.WasCut()) result = kJ2kShortRead;
  return result;
}

}  // namespace

tJ2kTileCoding J2kCodingOfTile(tJ2kDecoder& decoder, uint32_t tile) {
  tJ2kVector<bool> wanted(decoder.image.TileCount(), false, &decoder.memory);
  wanted[tile] = true;
  FindTileParts(decoder, wanted);
  tJ2kTileCoding coding(decoder.memory);
  coding = decoder.image.coding;
  ReadTileParts(decoder, tile, coding, [](const auto&, uint32_t, const auto&) { return false; });
  return coding;
}

int32_t J2kCreate(tJ2kDecoder** decoder, const tJ2kCallbacks& callbacks) {
  if (!decoder) return kJ2kNullArgument;
  *decoder = nullptr;
  if (!callbacks.read) return kJ2kNoReadFunction;
  const tJ2kMemory memory(callbacks.allocate ? callbacks.allocate : HeapAllocate,
                          callbacks.allocateArgument, callbacks.free ? callbacks.free : HeapFree,
                          callbacks.freeArgument);
  void* place = tJ2kMemory(memory).Allocate(sizeof(tJ2kDecoder));
  if (!place) return kJ2kNoMemory;
  tJ2kDecoder* made =
      new (place) tJ2kDecoder(memory, tJ2kSource{callbacks.read, callbacks.readArgument});
  const int32_t result = J2kWith(made, [](tJ2kDecoder& d) {
    const uint32_t codestream = d.file.ReadUpToCodestream(*d.stream);
    J2kReadMainHeader(*d.stream, codestream, d.image);
    CheckComponentTransform(d.image);
    d.file.ChooseChannels(d.image);
    return int32_t{kJ2kOk};
  });
  if (result) {
    J2kClose(made);
    return result;
  }
  *decoder = made;
  return kJ2kOk;
}

int32_t J2kClose(tJ2kDecoder* decoder) {
  return J2kWith(decoder, [](tJ2kDecoder& d) {
    tJ2kMemory memory = d.memory;
    d.~tJ2kDecoder();
    void* place = &d;
    // Memory that outlives its handle, as in an arena, must not look like an open one.
    *static_cast<volatile uint32_t*>(place) = 0;
    memory.Free(place);
    return int32_t{kJ2kOk};
  });
}

int32_t J2kDecode(tJ2kDecoder* decoder) { return J2kDecodeRegion(decoder, 0, 0, 0, 0); }

int32_t J2kDecodeRegion(tJ2kDecoder* decoder, uint32_t x0, uint32_t x1, uint32_t y0, uint32_t y1) {
  return J2kWith(decoder, [&](tJ2kDecoder& d) { return DecodeWindow(d, {x0, y0, x1, y1}); });
}

int32_t J2kDisableComponentTransform(tJ2kDecoder* decoder) {
  return J2kWith(decoder, [](tJ2kDecoder& d) {
    d.options.noComponentTransform = true;
    return int32_t{kJ2kOk};
  });
}

int32_t J2kGetVersion(int32_t* major, int32_t* minor, const char** text, uint8_t* flag) {
  if (!major || !minor || !text || !flag) return kJ2kNullArgument;
  *major = 2;
  *minor = 5;
  *text = "v2.1.00.05 (May, 2006)";
  *flag = 0;
  return kJ2kOk;
}
